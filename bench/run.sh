#!/bin/bash
# Runs every bench that it is given, and fails when one of them has missed a limit or failed.
echo "What takes how long, next to a baseline measured in the same run:"
Status=0
for Bench in "$@"; do
    "$(dirname "$0")/../tests/scenarios/isolated.sh" "$Bench" || { echo "FAILED: ${Bench##*/}"; Status=1; }
done
exit $Status
