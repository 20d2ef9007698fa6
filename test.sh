#!/bin/sh
# Builds everything with sanitizers and runs every test.
set -eu
cd "$(dirname "$0")"
packaging/install-packages.sh test
cmake --preset test
cmake --build --preset test
if ! ctest --preset test -j "$(nproc)"; then
    echo "These tests failed:"
    awk -f tests/failures.awk build/test/Testing/Temporary/LastTest.log
    exit 1
fi
