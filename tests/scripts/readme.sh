#!/usr/bin/env bash
# Takes the pictures of README.md again:
#     tests/scripts/readme.sh build/fablemere docs
set -euo pipefail
game=$(realpath "$1")
mkdir -p "$2" && cd "$2"
script=$(mktemp)
trap 'rm "$script"' EXIT

# What a player of level 16 sees in spring, after the lines that are given.
show() {
    cat >"$script" <<END
store GuideId 100
record playInfo {"playerLevel":16,"tiLi":140,"gold":2480,"zuanShi":312,"storyList":[31,32,33,2390],"firstImPage":[1,1,1]}
clock +10368000
size 960x540
wait 6
$1
END
    "$game" --headless --data none --script "$script" >/dev/null
}
# The new land has a lesson, which is over when one comes back to the map.
show "settle 15
$(printf 'land %s\n' {2..10})
wait 6
travel MainScene
wait 6
settle 10
look 0,0,0 5.6
wait 2
shot land.jpg"
show 'settle 15
record fishinfo {"openTime":4000000000,"jifenSum":170,"getRewardList":[],"fishNum":[12,3,1],"fishGanGuid":true,"rateFishKGuid":true}
open OpenFishDlg
wait 4
shot event.jpg'
show 'travel LandActivity701Scene
wait 5
settle 12
shot island.jpg'
