#!/bin/sh
# Installs the Debian packages that are missing to build and run the program, or for `test` also to test it:
# install-packages.sh run|test
set -eu

Packages="clang lld cmake ninja-build ccache
    qtbase5-dev qtbase5-private-dev qtdeclarative5-dev qtdeclarative5-private-dev qtquickcontrols2-5-dev
    libqt5svg5-dev libqt5x11extras5-dev libarchive-dev zlib1g-dev libcurl4-openssl-dev ca-certificates nettle-dev
    qtdeclarative5-dev-tools qml-module-qtqml qml-module-qtquick2 qml-module-qtquick-window2 qml-module-qtquick-layouts
    qml-module-qtquick-controls2 qml-module-qtquick-templates2 qml-module-qtquick-shapes
    fonts-roboto-unhinted xvfb xauth imagemagick"
if [ "$1" = test ]; then
    Packages="$Packages clang-format libclang-rt-dev llvm valgrind libgtest-dev libgmock-dev librapidcheck-dev
        qml-module-qttest git bzip2 iproute2 locales python3-aiosmtpd xz-utils openssl"
fi

if ! command -v apt-get >/dev/null; then
    echo "There is no apt-get here. These packages of Debian 12, or their like, must be installed:" $Packages
    exit
fi

Installed=$(dpkg-query --show --showformat '${db:Status-Status}:${Package} ' $Packages 2>/dev/null || true)
Missing=
for Package in $Packages; do
    case " $Installed" in
    *" installed:$Package "*) ;;
    *) Missing="$Missing $Package" ;;
    esac
done
if [ -z "$Missing" ]; then
    exit
fi

echo "Installing$Missing"
AsRoot=
if [ "$(id -u)" != 0 ]; then
    AsRoot=sudo
fi
export DEBIAN_FRONTEND=noninteractive
$AsRoot apt-get update
$AsRoot apt-get install --yes --no-install-recommends $Missing
