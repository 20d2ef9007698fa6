#!/bin/sh
# Builds everything with sanitizers and runs every test.
set -eu
cd "$(dirname "$0")"
cmake --preset test
cmake --build --preset test
ctest --preset test -j "$(nproc)"
