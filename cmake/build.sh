# What ./norvale and ./test share: the Debian packages that are needed, and the build. Sourced with the project as the
# working folder.

build_packages=(
    clang-19 lld-19 libclang-rt-19-dev cmake ninja-build ccache
    qt6-base-dev libqt6svg6 libicu-dev nlohmann-json3-dev libsqlite3-dev libssl-dev libfmt-dev
    libgtest-dev libgmock-dev libbenchmark-dev
)
mac_packages=(bubblewrap uidmap util-linux dbus-bin python3 imagemagick fonts-inter fonts-materialdesignicons-webfont)
desktop_packages=(xvfb openbox dbus dbus-x11 at-spi2-core python3-pyatspi xdotool) # for tests that press what they see

fail() { echo "$(basename "$0"): $1" >&2; exit 1; }

install_packages() { # PACKAGE…
    command -v dpkg-query >/dev/null || fail "this needs Debian 12: its packages are installed by name"
    local missing=() package
    for package; do
        [ "$(dpkg-query -W -f='${db:Status-Status}' "$package" 2>/dev/null)" = installed ] || missing+=("$package")
    done
    [ ${#missing[@]} -gt 0 ] || return 0

    local install="apt-get update -q && DEBIAN_FRONTEND=noninteractive apt-get install -qy --no-install-recommends ${missing[*]}"
    if [ "$(id -u)" = 0 ]; then
        sh -c "$install" || fail "these packages could not be installed: ${missing[*]}"
        return
    fi
    [ -t 0 ] || fail "these packages are missing: ${missing[*]}"
    read -r -p "Norvale needs these Debian packages: ${missing[*]}. Install them now? [Y/n] " answer
    case $answer in [Nn]*) fail "these packages are missing: ${missing[*]}" ;; esac
    if command -v sudo >/dev/null; then sudo sh -c "$install"; else su -c "$install"; fi ||
        fail "these packages could not be installed: ${missing[*]}"
}

build() { # [--target TARGET…]
    cmake --preset default >/dev/null || fail "the build could not be set up"
    cmake --build --preset default "$@" || fail "the build failed"
}
