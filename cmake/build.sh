# What ./norvale and ./test share: the Debian packages that are needed, and the build. Sourced with the project as the
# working folder.

# The person's shell may be set up for other compilers, libraries and programs, such as conda's. Here the system's count.
export PATH=/usr/sbin:/usr/bin:/sbin:/bin HOME=~ # where HOME is missing, bash finds it out
unset POSIXLY_CORRECT CC CXX {C,CXX,CPP,LD}FLAGS CPATH C_INCLUDE_PATH CPLUS_INCLUDE_PATH LIBRARY_PATH COMPILER_PATH \
    ${!LD_*} ${!PYTHON*} ${!PKG_CONFIG_*} $(compgen -e CMAKE_ | grep -vx CMAKE_BUILD_PARALLEL_LEVEL) \
    OPENSSL_ROOT_DIR GTEST_ROOT {Qt6,OpenSSL,SQLite3,ICU,fmt,nlohmann_json,GTest,benchmark}_{DIR,ROOT}
umask 022 # all users of the private Mac read what is built

# Some containers have no home folder that can be written to. The key for signing and the compiler's cache need one.
if [ ! -w ~ ]; then
    export XAUTHORITY=${XAUTHORITY:-$HOME/.Xauthority} HOME=$PWD/build/home
    mkdir -p "$HOME"
fi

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
if [[ $(cat /etc/debian_version 2>/dev/null) != 12* ]]; then # there, other packages hold them
    build_packages+=(qt6-svg-plugins)
    mac_packages+=(libheif-plugin-x265)
fi

fail() { echo "$(basename "$0"): $1" >&2; exit 1; }

# Prints those that aren't installed. dpkg is asked for all at once: each question takes a moment.
missing_packages() { # PACKAGE or PACKAGE>=VERSION…
    local package status version
    local -A installed
    while read -r package status version; do
        [ "$status" != installed ] || installed[$package]=$version
    done < <(dpkg-query -W -f='${Package} ${db:Status-Status} ${Version}\n' "${@%%>=*}" 2>/dev/null)
    for package; do
        version=${installed[${package%%>=*}]:-}
        case $package in
            *'>='*) dpkg --compare-versions "$version" ge "${package#*>=}" ;;
            *) [ -n "$version" ] ;;
        esac || echo "$package"
    done
}

install_packages() { # PACKAGE or PACKAGE>=VERSION…
    command -v dpkg-query >/dev/null || fail "this needs Debian 12 or newer: its packages are installed by name"
    local missing too_old
    mapfile -t missing < <(missing_packages "$@")
    [ ${#missing[@]} -gt 0 ] || return 0
    too_old=$(. /etc/os-release; [ "$ID" != debian ] || [ "${VERSION_ID:-12}" -ge 12 ] || echo "$PRETTY_NAME")
    [ -z "$too_old" ] || fail "this needs Debian 12 or newer, and this is $too_old: start it on a newer system"
    add_packages "${missing[@]%%>=*}"
    mapfile -t missing < <(missing_packages "$@")
    [ ${#missing[@]} = 0 ] || fail "${missing[0]%%>=*} ${missing[0]#*>=} or newer is needed. Debian 12 has it among its security \
updates: add them to the package sources."
}

add_packages() { # PACKAGE…
    local by_hand="type as root: apt-get update && apt-get install $*"
    if [ "$(id -u)" != 0 ]; then
        local answer=no
        if [ -t 0 ]; then
            read -r -p "Norvale needs these Debian packages: $*. Install them now? [Y/n] " answer
        elif sudo -n true 2>/dev/null; then
            answer=yes # such as on servers that build
        fi
        case $answer in [Nn]*) fail "Debian packages are missing. To install them, $by_hand" ;; esac
    fi
    # One installation may have been interrupted: it is brought to its end first. Another may still run: apt-get waits for
    # it, but not with "update", which is tried once more.
    local apt_get="apt-get -o DPkg::Lock::Timeout=600"
    as_root "export DEBIAN_FRONTEND=noninteractive
        $apt_get check -q || dpkg --configure -a
        $apt_get update -q || { sleep 30; $apt_get update -q; } || exit
        $apt_get install -qy --no-remove --fix-broken
        $apt_get install -qy --no-install-recommends $*" 3<&- ||
        fail "the packages could not be installed. To try it by hand, $by_hand"
}

as_root() { # SCRIPT
    if [ "$(id -u)" = 0 ]; then sh -c "$1"; return; fi
    if command -v sudo >/dev/null; then
        sudo sh -c "$1"
        local status=$?
        [ $status = 1 ] || return $status # apt-get fails with others: sudo itself has refused
    fi
    echo "Without sudo, this takes the password of root."
    su -c "$1"
}

# Whoever builds needs to write here; another user may have built before. The colon hands over the group, too: without
# it, an old sample disk couldn't be removed.
check_folder() {
    local locked
    locked=$(find . build build/default -maxdepth 1 ! -path './*' ! -path 'build/disk*' ! -writable -print -quit 2>/dev/null)
    [ -z "$locked" ] || fail "$(realpath "$locked") belongs to $(stat -c %U "$locked"), and the build must write to it. \
To make it yours, type as root: chown -R $(id -un): '$PWD'"
    [[ $PWD != *[][\#\;\$\"\\\&\|\<\>*?]* ]] ||
        fail "cmake can't build in $PWD: give it a path without [ ] # ; \$ & | < > * ? \" and \\"
}

check_room() { # MEGABYTES that will be written [FOLDER]
    local free folder=${2:-$PWD}
    free=$(df --output=avail -m "$folder" | tail -1)
    [ "$free" -ge "$1" ] || fail "there is too little room in $folder: $1 MB are needed, and $((free)) MB are free"
}

# Two builds at once break each other's files. Held until the caller closes it, or ends with all that it started: so
# what may leave a service running is started with "3<&-".
lock_build() {
    exec 3<cmake
    flock --timeout 3 3 || fail "Norvale is being built already, in another terminal: wait until that is done"
}

# Once it is set up, cmake itself sees what has changed, in the project and on the system.
is_set_up() {
    local build=build/default
    grep -qsxF "CMAKE_HOME_DIRECTORY:INTERNAL=$PWD" $build/CMakeCache.txt && # not moved or copied since
        [ $build/build.ninja -nt CMakePresets.json ] && [ $build/build.ninja -nt cmake/build.sh ]
}

build() { # [--target TARGET…]
    # For the users of the private Mac, as what was cloned or built under a stricter umask is closed to them.
    find Platform Sources build/default ! -perm -044 -exec chmod go+rX {} + 2>/dev/null
    is_set_up || cmake --fresh --preset default >/dev/null || fail "the build could not be set up"
    cmake --build --preset default "$@" || fail "the build failed"
}
