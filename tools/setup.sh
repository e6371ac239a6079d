# Sourced by play, test and bench/run: installs what is missing and builds a target.

packages=(g++ cmake ninja-build ccache lld pkg-config
    libsdl2-dev libsdl2-image-dev libepoxy-dev libegl-dev libgl1-mesa-dri libbullet-dev
    libopenal-dev libvorbis-dev libfreetype-dev libharfbuzz-dev libicu-dev libfribidi-dev libsqlite3-dev libcurl4-openssl-dev
    libfmt-dev libglm-dev nlohmann-json3-dev fonts-noto-core fonts-quicksand
    fonts-droid-fallback fonts-nanum)

install_packages() {
    local installed missing=() package root=()
    installed=$(dpkg-query -W -f='${Package} ${Status}\n' "${packages[@]}" "$@" 2>/dev/null || true)
    for package in "${packages[@]}" "$@"; do
        grep -q "^$package install ok installed" <<<"$installed" || missing+=("$package")
    done
    [ ${#missing[@]} -eq 0 ] && return
    [ "$(id -u)" -eq 0 ] || root=(sudo)
    if ! command -v apt-get >/dev/null || ! command -v "${root[0]:-true}" >/dev/null; then
        echo "These Debian packages are missing, and only an administrator can install them:"
        echo "  apt-get install --no-install-recommends ${missing[*]}"
        exit 1
    fi >&2
    echo "Installing ${missing[*]}"
    if ! { "${root[@]}" apt-get update -qq &&
        "${root[@]}" env DEBIAN_FRONTEND=noninteractive \
            apt-get install -y -qq --no-install-recommends "${missing[@]}" >/dev/null; }; then
        echo "The packages could not be installed. Is this computer online? They are needed once, to build the game."
        exit 1
    fi >&2
}

# build FOLDER TARGET [CMake options]
build() {
    local folder=build/$1 target=$2
    shift 2
    if [ ! -f "$folder/build.ninja" ]; then
        echo "Building, which takes a few minutes the first time"
        cmake -S . -B "$folder" -G Ninja "$@" >/dev/null
        if [ -t 1 ]; then # ninja shows how far it is
            ninja -C "$folder" "$target"
            return
        fi
    fi
    ninja -C "$folder" --quiet "$target" 2>&1 | sed -E '/^(-- |ninja: no work to do)/d'
}
