# Sourced by play, test and bench/run: installs what is missing and builds a target.

packages=(g++ cmake ninja-build ccache lld pkg-config
    libsdl2-dev libsdl2-image-dev libsdl2-ttf-dev libepoxy-dev libegl-dev libgl1-mesa-dri libbullet-dev
    libopenal-dev libvorbis-dev libharfbuzz-dev libfribidi-dev libsqlite3-dev libcurl4-openssl-dev
    libfmt-dev libglm-dev nlohmann-json3-dev fonts-noto-core)

install_packages() {
    local missing=() package
    for package in "${packages[@]}" "$@"; do
        dpkg-query -W -f='${Status}' "$package" 2>/dev/null | grep -q 'ok installed' || missing+=("$package")
    done
    [ ${#missing[@]} -eq 0 ] && return
    echo "Installing ${missing[*]}"
    local root=()
    [ "$(id -u)" -eq 0 ] || root=(sudo)
    "${root[@]}" apt-get update -qq
    "${root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends "${missing[@]}" >/dev/null
}

# build FOLDER TARGET [CMake options]
build() {
    local folder=build/$1 target=$2
    shift 2
    export CCACHE_SLOPPINESS=pch_defines,time_macros CCACHE_BASEDIR=$PWD
    [ -f "$folder/build.ninja" ] || cmake -S . -B "$folder" -G Ninja "$@" >/dev/null
    ninja -C "$folder" --quiet "$target"
}
