#!/bin/bash
# Takes a picture of a program's window: picture.sh FILE.png PROGRAM ARGUMENTS...
#
# The program runs on a display that nobody sees, until its picture stands still, and is then asked to end.
set -eu
File=$1
shift

exec {DisplayNumber}<> <(:)
Xvfb -displayfd "$DisplayNumber" -screen 0 1920x1200x24 -nolisten tcp 2>/dev/null &
trap 'kill $(jobs -p) 2>/dev/null || true; wait' EXIT
read -r -u "$DisplayNumber" Number
export DISPLAY=:$Number

"$@" &
Program=$!

Before=
for Try in {1..60}; do
    sleep 0.5
    if ! kill -0 $Program 2>/dev/null; then
        echo "The program ended before it showed a window." >&2
        exit 1
    fi
    import -window root "$File"
    Now=$(identify -format '%k %#' "$File")
    if [[ $Now != "1 "* && $Now == "$Before" ]]; then
        break
    fi
    Before=$Now
done
if [[ $Now == "1 "* ]]; then
    echo "The program showed no window." >&2
    exit 1
fi
mogrify -trim +repage "$File"

kill $Program
wait $Program
