#!/bin/bash
# Runs a command as if on a machine of its own: with its own network of two interfaces that can broadcast, its own home
# and temporary folder. Whatever it leaves running ends with it.
#
# Where that is not allowed, such commands take turns, and ZEM_NO_BROADCAST asks them to keep off the real network.
set -eu

Folder=$(mktemp -d)
trap 'rm -rf "$Folder"' EXIT
export HOME=$Folder TMPDIR=$Folder
unset XDG_CACHE_HOME XDG_CONFIG_HOME XDG_DATA_HOME XDG_RUNTIME_DIR

# In a session of its own: when the shell behind the tests ends, the system would wake what a test has stopped.
Run() {
    setsid "$@" &
    trap 'trap "" HUP INT TERM; kill -KILL -- -$! 2>/dev/null || true; rm -rf "$Folder"' EXIT
    wait $!
}

Network='
    ip link set lo up
    ip link add zem0 type veth peer name zem1
    ip address add 10.20.30.1/24 broadcast + dev zem0
    ip address add 10.20.30.2/24 broadcast + dev zem1
    ip link set zem0 up
    ip link set zem1 up
    ip route add 255.255.255.255 dev zem0
    "$@"'
Isolate=(unshare --net --ipc --pid --mount-proc --fork --kill-child)
for AsRoot in "" --map-root-user; do
    if "${Isolate[@]}" $AsRoot sh -ec "$Network" sh true 2>/dev/null; then
        Run "${Isolate[@]}" $AsRoot sh -ec "$Network" sh "$@"
        exit
    fi
done

export ZEM_NO_BROADCAST=1
Run flock /tmp "$@"
