#!/usr/bin/env bash
# Plays the game in a real window on a small desktop, as somebody does who minimises it and whose sound server starts later
# and again, and says what it saw. Needs xvfb, openbox, xdotool, x11-utils and pulseaudio:
#     tests/scripts/window.sh build/fablemere
set -uo pipefail
game=$(realpath "$1")
data=$(mktemp -d)
trap '' XFSZ
export DISPLAY=:${SCREEN:-87} XDG_RUNTIME_DIR=$data HOME=$data
processes=()
trap 'kill "${processes[@]}" 2>/dev/null; wait; rm -rf "$data"' EXIT
start() { "$@" >>"$data/log" 2>&1 & processes+=($!); }
failed=0
check() { # WHAT COMMAND…
    if "${@:2}"; then echo "yes  $1"; else echo "NO   $1"; failed=1; fi
}
sound() { # the sound server, for as long as it isn't ended
    start pulseaudio -n --exit-idle-time=-1 --use-pid-file=no -L module-native-protocol-unix -L module-null-sink
    server=$!
}
plays() { # something that can be heard, within so many seconds
    for ((i = 0; i < $1; i++)); do
        [ "$(timeout 1 parec -d @DEFAULT_MONITOR@ 2>/dev/null | tr -d '\0' | head -c 1000 | wc -c)" = 1000 ] && return
        sleep 0.2
    done
    return 1
}
load() { # hundredths of a core that the game takes
    local before after
    before=$(awk '{print $14 + $15}' "/proc/$player/stat")
    sleep 4
    after=$(awk '{print $14 + $15}' "/proc/$player/stat")
    echo $(((after - before) / 4))
}
hears() { # a click on "Played before?" that brings it back from another window
    start xev
    sleep 1
    xdotool windowactivate --sync "$(xdotool search --onlyvisible --name "Event Tester" | tail -1)"
    eval "$(xdotool getwindowgeometry --shell "$window")"
    xdotool mousemove --window "$window" $((WIDTH * 94 / 100)) $((HEIGHT * 94 / 100)) sleep 0.3 mousedown 1 sleep 0.1 mouseup 1
    sleep 1
    grep -q popup_tabs "$data/log"
}
fits() { # with its frame, on the desktop
    xwininfo -frame -id "$window" | awk '/Corners/ {exit !($2 ~ /^\+[0-9]+\+[0-9]+$/ && $4 ~ /^-[0-9]+-[0-9]+$/)}'
}

start Xvfb "$DISPLAY" -screen 0 1280x720x24
sleep 1
start openbox
sleep 1
start stdbuf -oL "$game" --data "$data/progress" --log
player=$!
sleep 8
window=$(xdotool search --onlyvisible --name Fablemere | tail -1)
check "the window fits the desktop" fits
sound
check "a sound server that comes later is heard" plays 30
kill "$server"
sleep 1
sound
check "one that starts again, too" plays 10
front=$(load)
xdotool windowminimize "$window"
sleep 1
rest=$(load)
check "minimised it takes next to nothing: $rest % of a core, $front % in front" test "$rest" -le 5
check "and is silent" eval '! plays 2'
xdotool windowactivate "$window"
check "it goes on when it is back" plays 3
check "a click that comes from another window is heard" hears
prlimit --pid "$player" --fsize=0:  # as on a full disk
xdotool windowminimize "$window"
sleep 1
kill "$player"
sleep 2
check "closed while it is minimised and can't save, it comes up and asks" eval 'xwininfo -id "$window" | grep -q IsViewable'
prlimit --pid "$player" --fsize=unlimited:
kill "$player"
wait "$player"
check "and ends well" test $? = 0
exit $failed
