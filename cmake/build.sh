# What ./norvale and ./test share: the Debian packages that are needed, and the build. Sourced with the project as the
# working folder.

build_packages=(
    clang-19 lld-19 libclang-rt-19-dev cmake ninja-build ccache
    qt6-base-dev libqt6svg6 libicu-dev nlohmann-json3-dev libsqlite3-dev libssl-dev libfmt-dev
    libgtest-dev libgmock-dev libbenchmark-dev
    qt6-image-formats-plugins libjpeg-dev libheif-dev libexiv2-dev libopencv-dnn-dev libopencv-imgproc-dev # photos
)
mac_packages=(
    'bubblewrap>=0.11' uidmap util-linux dbus-bin python3 imagemagick fonts-inter fonts-materialdesignicons-webfont
    fonts-noto-core fonts-noto-cjk fonts-noto-color-emoji # files have names in every script
    lomiri-wallpapers-16.04 python-matplotlib-data exiv2 libheif-examples # photos
)
test_packages=(clang-format-19 xvfb openbox dbus dbus-x11 at-spi2-core python3-pyatspi xdotool) # a desktop to press what it shows

fail() { echo "$(basename "$0"): $1" >&2; exit 1; }

is_installed() { # PACKAGE or PACKAGE>=VERSION
    local status version
    read -r status version < <(dpkg-query -W -f='${db:Status-Status} ${Version}' "${1%%>=*}" 2>/dev/null)
    [ "$status" = installed ] || return
    [[ $1 != *'>='* ]] || dpkg --compare-versions "$version" ge "${1#*>=}"
}

install_packages() { # PACKAGE or PACKAGE>=VERSION…
    command -v dpkg-query >/dev/null || fail "this needs Debian 12: its packages are installed by name"
    local missing=() package too_old
    for package; do is_installed "$package" || missing+=("${package%%>=*}"); done
    [ ${#missing[@]} -gt 0 ] || return 0
    too_old=$(. /etc/os-release; [ "$ID" != debian ] || [ "${VERSION_ID:-12}" -ge 12 ] || echo "$PRETTY_NAME")
    [ -z "$too_old" ] || fail "this needs Debian 12 or newer, and this is $too_old: start it on a newer system"
    add_packages "${missing[@]}"
    for package; do
        is_installed "$package" || fail "${package%%>=*} ${package#*>=} or newer is needed. Debian 12 has it among its \
security updates: add them to the package sources."
    done
}

add_packages() { # PACKAGE…
    local install="apt-get update -q && DEBIAN_FRONTEND=noninteractive apt-get install -qy --no-install-recommends $*"
    if [ "$(id -u)" = 0 ]; then
        sh -c "$install" || fail "these packages could not be installed: $*"
        return
    fi
    local missing="Debian packages are missing. To install them, type as root: apt-get install $*"
    [ -t 0 ] || fail "$missing"
    read -r -p "Norvale needs these Debian packages: $*. Install them now? [Y/n] " answer
    case $answer in [Nn]*) fail "$missing" ;; esac
    if command -v sudo >/dev/null; then sudo sh -c "$install"; else su -c "$install"; fi ||
        fail "these packages could not be installed: $*"
}

# Whoever builds needs to write here; another user may have built before. The colon hands over the group, too: without
# it, an old sample disk couldn't be removed.
check_folder() {
    local locked
    locked=$(find . build build/default -maxdepth 1 ! -path './*' ! -path 'build/disk*' ! -writable -print -quit 2>/dev/null)
    [ -z "$locked" ] || fail "$(realpath "$locked") belongs to $(stat -c %U "$locked"), and the build must write to it. \
To make it yours, type as root: chown -R $(id -un): '$PWD'"
}

check_room() { # MEGABYTES that will be written
    local free; free=$(df --output=avail -m . | tail -1)
    [ "$free" -ge "$1" ] || fail "there is too little room in $PWD: $1 MB are needed, and $((free)) MB are free"
}

build() { # [--target TARGET…]
    local fresh=--fresh # what was set up for another place, before this folder was moved or copied, is of no use
    ! grep -qsxF "CMAKE_HOME_DIRECTORY:INTERNAL=$PWD" build/default/CMakeCache.txt || fresh=''
    cmake $fresh --preset default >/dev/null || fail "the build could not be set up"
    cmake --build --preset default "$@" || fail "the build failed"
}
