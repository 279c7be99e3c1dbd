#!/bin/sh
# Plays a new player's first minutes until the game crashes, and finds the same board at the next start:
#     tests/scripts/journey.sh build/fablemere [FOLDER]     keeps the pictures in FOLDER
game=$(realpath "$1")
scripts=$(dirname "$(realpath "$0")")
data=$(mktemp -d)
trap 'rm -rf "$data"' EXIT
mkdir -p "${2:-$data/pictures}"
cd "${2:-$data/pictures}" || exit 1

play() { timeout -s KILL 60 "$game" --headless --data "$data/phone" --script "$scripts/$1.txt" >"$data/$1"; }
board() { grep '^  item' "$data/$1" | sort; }

# With an empty variable in a value's place nothing would be kept, or another server asked.
for option in --data --server --device; do
    timeout -s KILL 60 "$game" --headless --data none --script "$scripts/journey.txt" $option "" 2>/dev/null
    [ $? = 2 ] || { echo "It plays with an empty $option."; exit 1; }
done
play journey
[ $? = 137 ] || { cat "$data/journey"; exit 1; }
play journey-again || { cat "$data/journey-again"; exit 1; }
board journey >"$data/before"
board journey-again >"$data/after"
[ -s "$data/before" ] && diff "$data/before" "$data/after"
