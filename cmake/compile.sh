#!/bin/bash
# Launches the compiler: compile.sh ROOT ROOT_FROM_HERE COMPILER ARGUMENTS...
#
# ccache makes a build in a fresh clone cheap, in whatever folder it lies: no path that the compiler sees names it.
export CCACHE_NOHASHDIR=1 CCACHE_INODECACHE=1 CCACHE_PCH_EXTSUM=1
export CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime

Command=("${@:3}")
Command=("${Command[@]//"$1"/"$2"}")

# Only precompiled headers hold whole paths: each build makes its own.
if [[ $* != *-emit-pch* ]] && type -P ccache >/dev/null; then
    Command=(ccache "${Command[@]}")
fi
exec "${Command[@]}"
