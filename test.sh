#!/bin/sh
# Builds everything with sanitizers and runs every test, as on the computers of other people: with the letters, numbers
# and dates of other languages, and behind a proxy that knows no unit.
set -eu
cd "$(dirname "$0")"
packaging/install-packages.sh test
cmake --preset test || cmake --fresh --preset test
cmake --build --preset test

export LOCPATH="$PWD/build/test/languages"
mkdir -p "$LOCPATH"
for Language in ar_EG de_DE tr_TR; do
    [ -d "$LOCPATH/$Language.UTF-8" ] || localedef -i "$Language" -f UTF-8 "$LOCPATH/$Language.UTF-8"
done
# The C library never frees the name of that folder.
echo leak:argz_add_sep >build/test/leaks
export LSAN_OPTIONS="suppressions='$PWD/build/test/leaks':print_suppressions=0"
unset LC_ALL
export LANG=ar_EG.UTF-8 LC_CTYPE=tr_TR.UTF-8 LC_NUMERIC=de_DE.UTF-8 LC_MESSAGES=de_DE.UTF-8
export http_proxy=http://127.0.0.1:9
if ! ctest --preset test -j "$(nproc)"; then
    echo "These tests failed:"
    awk -f tests/failures.awk build/test/Testing/Temporary/LastTest.log
    exit 1
fi
