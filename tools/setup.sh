#!/usr/bin/env bash
# Installs what the build and the game need: Debian packages, then the picture set and the font.
set -euo pipefail
cd "$(dirname "$0")/.."

packages=(g++ cmake ninja-build ccache mold pkg-config
    libsdl2-dev libsdl2-image-dev libsdl2-mixer-dev libvorbis-dev libfreetype-dev libharfbuzz-dev
    libsqlite3-dev libcurl4-openssl-dev libssl-dev zlib1g-dev libzstd-dev rapidjson-dev libpugixml-dev libcpp-httplib-dev
    libgtest-dev libbenchmark-dev fonts-noto-cjk fonts-comfortaa fonts-lemonada fonts-noto-color-emoji libegl1 libgl1-mesa-dri libgles2)
command -v npm >/dev/null || packages+=(npm)
[[ ${CXX:-} != clang++-* ]] || packages+=("clang-${CXX#clang++-}")

missing=()
for package in "${packages[@]}"; do
    dpkg-query -W -f '${Status}' "$package" 2>/dev/null | grep -q 'ok installed' || missing+=("$package")
done
if ((${#missing[@]})); then
    if ((EUID != 0)); then
        echo "These packages are missing. As root: apt-get install ${missing[*]}" >&2
        exit 1
    fi
    echo "Installing what the build needs: ${missing[*]}"
    patience=(-o Acquire::Retries=2 -o Acquire::http::Timeout=30 -o Acquire::https::Timeout=30)
    apt-get update -qq "${patience[@]}"
    # How much that is, in its own words
    LC_ALL=C apt-get install --assume-no --no-install-recommends "${missing[@]}" 2>/dev/null | grep -E '^(Need to get|After this)' || true
    DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends "${patience[@]}" "${missing[@]}" >/dev/null
fi

pictures=@lobehub/fluent-emoji-3d@1.1.0
font=@fontsource/fredoka@5.3.1
if [ "$(cat .cache/node/installed 2>/dev/null)" != "$pictures $font" ]; then
    echo "Fetching the picture set and the font, once: about 25 MB"
    mkdir -p .cache/node
    npm install --prefix .cache/node --no-save --no-package-lock --no-audit --no-fund --loglevel=error \
        --fetch-timeout=30000 --fetch-retries=2 "$pictures" "$font"
    echo "$pictures $font" >.cache/node/installed
fi
