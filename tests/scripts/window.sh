#!/usr/bin/env bash
# Plays the game in a real window on a small desktop, as somebody does who minimises it, pastes a name and whose sound comes
# later, and says what it saw. Needs xvfb, openbox, xdotool, xclip, x11-utils and pulseaudio:
#     tests/scripts/window.sh build/fablemere [FOLDER]     keeps pictures in FOLDER
set -uo pipefail
game=$(realpath "$1")
data=$(mktemp -d)
pictures=${2:-$data}
mkdir -p "$pictures" "$data/run" && chmod 700 "$data/run"
started=()
trap 'kill "${started[@]}" 2>/dev/null; wait; rm -rf "$data"' EXIT
failed=0
says() { # WHAT COMMAND…   whether it holds
    if "${@:2}"; then echo "yes: $1"; else echo "NO: $1"; failed=1; fi
}

export XDG_RUNTIME_DIR=$data/run HOME=$data
exec {number}<> <(:)
Xvfb -displayfd "$number" -screen 0 1280x720x24 2>/dev/null &
started+=($!)
read -r display <&"$number"
export DISPLAY=:$display
openbox 2>/dev/null &
started+=($!)
sleep 1
