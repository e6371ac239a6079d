# Sourced by play, test and bench/run: installs what is missing and builds a target.

packages=(clang-16 cmake ninja-build ccache lld pkg-config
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
    if command -v apt-get >/dev/null && command -v "${root[0]:-true}" >/dev/null; then
        echo "Installing ${missing[*]}, which can take some minutes"
        "${root[@]}" apt-get update -qq && "${root[@]}" env DEBIAN_FRONTEND=noninteractive \
            apt-get install -y -qq --no-install-recommends "${missing[@]}" >/dev/null && return
        echo "That failed." >&2
    fi
    echo "These Debian packages are needed once, to build the game. Only an administrator who is online can install them:
  apt-get install --no-install-recommends ${missing[*]}" >&2
    exit 1
}

# build FOLDER TARGET [CMake options]
build() {
    local folder=build/$1 target=$2
    shift 2
    if [ ! -f "$folder/build.ninja" ]; then
        echo "Building, which takes some minutes the first time"
        # It needs two thirds of the time that Debian's GCC takes, and the game is as fast.
        cmake -S . -B "$folder" -G Ninja -DCMAKE_CXX_COMPILER=clang++-16 "$@" >/dev/null
    fi
    list_worked_on >"$folder/worked_on.txt"
    cmp -s "$folder/worked_on.txt" "$folder/alone.txt" || mv "$folder/worked_on.txt" "$folder/alone.txt"
    # Large pages spare the compiler a twentieth of its time.
    GLIBC_TUNABLES=glibc.malloc.hugetlb=1 NINJA_STATUS="%p built: " ninja -C "$folder" "$target" 2>&1 | show_progress
}

# The source files that were changed here since the last commit, and those of before.
list_worked_on() {
    [ -z "${IN_BATCHES-}" ] || return 0
    { cat "$folder/alone.txt" 2>/dev/null || true; git status --porcelain --no-renames -uall -- '*.cpp' 2>/dev/null | cut -c4-; } | sort -u
}

# In place of ninja's line for each file: how far it is, in one line of a terminal, elsewhere every 15 seconds.
show_progress() {
    local line shown=$SECONDS clear=
    [ -t 1 ] && clear=$'\r\e[K'
    while IFS= read -r line; do
        if [[ $line =~ ^\ *[0-9]+%\ built ]]; then
            if [ -n "$clear" ]; then
                printf '%s%s' "$clear" "$BASH_REMATCH"
            elif ((SECONDS >= shown + 15)); then
                echo "$BASH_REMATCH"
                shown=$SECONDS
            fi
        elif [[ ! $line =~ ^(-- |ninja: (no work|Entering)) ]]; then
            printf '%s%s\n' "$clear" "$line"
        fi
    done
    printf %s "$clear"
}
