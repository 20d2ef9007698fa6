#!/bin/bash
# Installs a build into a folder of its own, and uses it there as somebody who is not root and may not change it:
# installation.sh CMAKE BUILD. It needs isolated.sh around it, whose temporary folder it fills.
set -eu
Build=$2 Prefix=$TMPDIR/prefix
export HOME=$TMPDIR/home
# Tests keep no pages; here the program has to see to that.
unset QML_DISABLE_DISK_CACHE

# As root may have it who keeps everything to itself.
(umask 077 && "$1" --install "$Build" --prefix "$Prefix")
Entry=$Prefix/share/applications/zem.desktop
Program=$Prefix/bin/$(sed -n 's/^Exec=//p' "$Entry")
ls "$Program" "$Prefix/share/icons/hicolor/scalable/apps/$(sed -n 's/^Icon=//p' "$Entry").svg"

# Nothing can press the keys of the program itself. The same program with a test's hands stands beside it.
cp "$Build/pages_test" "$(dirname "$0")"/../pages/{PageTest,tst_Help}.qml "$Prefix/bin"
chmod a+rx "$TMPDIR" "$Prefix"/bin/{pages_test,*.qml}
mkdir -m 777 "$HOME"
cd "$HOME"
export TMPDIR=$HOME
AsUser="setpriv --reuid nobody --regid nogroup --clear-groups"
# Only root can become somebody else, and the temporary folder may lie where only root gets in.
$AsUser test -x "$HOME" 2>/dev/null || AsUser=

: >said
$AsUser "$Program" >>said 2>&1 &
until grep -q "Booted in" said || ! kill -0 $!; do sleep 0.1; done
kill $! || true
wait $! || { cat said; exit 1; }
if grep -E "ERROR|qrc:|Cannot open" said; then
    exit 1
fi
grep -rl "SystemManager launched" .local/share
# On a full disk a cached page may end in its middle, and each later start with it.
if find . -name "*.qmlc" | grep .; then
    exit 1
fi

$AsUser "$Prefix/bin/pages_test" -input "$Prefix/bin/tst_Help.qml" Pages::test_1_theFirstSteps
