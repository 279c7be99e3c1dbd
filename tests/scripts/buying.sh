#!/bin/sh
# Buys gems under every answer that the store has, and with the game killed at each step. What was paid for is there at the
# next start, and no more than that at the one after it:
#     tests/scripts/buying.sh build/fablemere
game=$(realpath "$1")
data=$(mktemp -d)
trap 'rm -rf "$data"' EXIT

play() { # DEVICE LINES
    device=$1
    shift
    { echo "store GuideId 100"; echo "until PrefabmainPanel 20"; printf '%s\n' "$@"; } >"$data/lines"
    timeout -s KILL 60 "$game" --headless --plain --data "$data/phone" --device "$device" --script "$data/lines" >"$data/said" 2>&1
}
buy() { printf 'tap DiamondShopDialog/view/packs/%s/Button\n' "$1"; }
shop='open OpenDiamondShop 0
wait 1'

holds() { # GEMS WHAT
    for start in first second; do
        play purchases=succeed "wait 6" "expect PrefabmainPanel/zuanshi/num $1" && continue
        echo "$2: not $1 gems at the $start start after it"
        cat "$data/said"
        exit 1
    done
    rm -r "$data/phone"
}

all=
for price in 1.99 4.99 9.99 19.99 49.99 99.99; do
    all="$all
$(buy $price)
wait 4"
done
play purchases=succeed "$shop$all"
holds "15 440" "all six"
play purchases=cancel "$shop$all"
holds 0 "cancelled"
play purchases=fail "$shop$all"
holds 0 "failed"
play purchases=silent "$shop" "$(buy 9.99)" "wait 3"
holds 700 "silent"
for moment in 0 0.3 0.78 0.82 0.9 1.5; do
    play purchases=succeed "$shop" "$(buy 4.99)" "wait $moment" kill
    holds 320 "killed after $moment seconds"
done
# An offer that is sold once, and gone then
for moment in 0 0.3 0.78 0.82 0.9 1.5; do
    play purchases=succeed "store starterBundletime $(date +%s)" "wait 3" "tap PrefabmainPanel/activitynode/starterBundle" "until StarterBundle/view/buyBtn 20" "wait 1" \
        "tap StarterBundle/view/buyBtn" "wait $moment" kill
    holds 750 "the bundle, killed after $moment seconds"
done
