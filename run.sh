#!/bin/sh
# Builds the program and starts it.
set -eu
cd "$(dirname "$0")"
packaging/install-packages.sh run
# In a folder that was moved or copied, only a fresh start works.
cmake --preset run || cmake --fresh --preset run
cmake --build --preset run

if [ -n "${DISPLAY:-}${WAYLAND_DISPLAY:-}" ]; then
    exec build/run/zem
fi
echo "There is no display: the program starts on a virtual one, for a picture of its window in build/run/window.png."
exec packaging/picture.sh build/run/window.png build/run/zem
