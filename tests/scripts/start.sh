#!/bin/sh
# Plays the ways in which the game can begin, one after another, as players meet them:
#     tests/scripts/start.sh build/fablemere [FOLDER]     keeps the pictures in FOLDER
game=$(realpath "$1")
scripts=$(dirname "$(realpath "$0")")
data=$(mktemp -d)
trap 'rm -rf "$data"' EXIT
mkdir -p "${2:-$data/pictures}"
cd "${2:-$data/pictures}" || exit 1

play() { # DEVICE SCRIPT [OPTIONS]
    echo "$2 on the $1"
    device=$1 script=$2
    shift 2
    timeout -s KILL 120 "$game" --headless --data "$data/$device" --script "$scripts/$script.txt" "$@"
}
expect() { [ "$1" = "$2" ] || exit 1; }

for way in first broken; do
    play phone $way
    expect $? 137
done
for way in again offline slow nonsense link; do
    play phone $way
    expect $? 0
done
# Other devices of the same player: the same server and accounts, no progress yet
for device in tablet computer family; do
    cp -r "$data/phone" "$data/$device"
    rm "$data/$device"/progress* "$data/$device"/server.db*
    ln -s "$data/phone/server.db" "$data/$device/server.db"
done
for device in computer family; do
    sed -i "s/\"account\":\"[^\"]*\"/\"account\":\"guest-$device\"/" "$data/$device/accounts"
done
play computer resume
expect $? 0
play family sister
expect $? 137
play family sisters
expect $? 0
for way in second leave switch; do
    play tablet $way
    expect $? 0
done
# The tablet's player comes back to it, and gets further than the phone knows.
play tablet further
expect $? 0
play phone behind
expect $? 0
play tablet ahead
expect $? 0
play phone both
expect $? 0
play phone delete
expect $? 0
play laptop consent --device european=1
expect $? 0
play netbook decline --device european=1
expect $? 0
