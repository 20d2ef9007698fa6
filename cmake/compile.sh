#!/bin/bash
# Launches the compiler: compile.sh ROOT ROOT_FROM_HERE COMPILER ARGUMENTS...
#
# ccache makes a build in a fresh clone cheap, in whatever folder it lies: no path that the compiler sees names it.
export CCACHE_BASEDIR=$1 CCACHE_NOHASHDIR=1 CCACHE_INODECACHE=1 CCACHE_PCH_EXTSUM=1
export CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime

# Only where a path begins: a root such as /src/ or /app/ is also found in the middle of some.
Command=()
for Word in "${@:3}"; do
    [[ $Word =~ ^(-[^/]*)?"$1"(.*) ]] && Word=${BASH_REMATCH[1]}$2${BASH_REMATCH[2]}
    Command+=("$Word")
done

# Only precompiled headers hold whole paths: each build makes its own.
if [[ $* != *-emit-pch* ]] && type -P ccache >/dev/null; then
    Command=(ccache "${Command[@]}")
fi
exec "${Command[@]}"
