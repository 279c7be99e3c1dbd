#!/bin/sh
# Plays every lesson on the board. The first one is killed after each merge and goes on with the next start; the others
# come with their lands, and are over when the game is closed on them:
#     tests/scripts/lessons.sh build/fablemere [FOLDER [--size 1000x750 --device language=de]]     keeps the pictures in FOLDER
game=$(realpath "$1")
data=$(mktemp -d)
trap 'rm -rf "$data"' EXIT
mkdir -p "${2:-$data/pictures}"
cd "${2:-$data/pictures}" || exit 1
[ $# -gt 2 ] && shift 2 || set --
options=$*

play() { # EXIT-CODE LINES
    expected=$1
    cat >"$data/lines"
    timeout -s KILL 60 "$game" --headless --data "$data/phone" --script "$data/lines" $options
    [ $? = "$expected" ] || exit 1
}
killed=137

first() { # NAME FROM TO
    play $killed <<END
until Canvas/guideDlg
wait 1.9
shot $1.png
drag cell:$2 cell:$3
wait 0.1
kill
END
}
first 1-thread -3,-1 -2,-2
first 2-scarf -2,-2 -3,-3
first 3-basket -3,-3 -1,-3
play $killed <<END
until StroyDialogNew
expect itemParent/item10
read
until OpenRoleDialog
wait 1
shot 4-friend.png
kill
END
play 0 <<END
until OpenRoleDialog
wait 1
tap OpenRoleDialog/view/desc/okBtn
until PrefabmainPanel/tasks/2020
END

lands() { # PROGRESS AND WHAT FOLLOWS
    rm -r "$data/phone"
    play "$1" <<END
store GuideId 10
until PrefabmainPanel 20
wait 0.5
$(cat)
END
}
lands 0 <<END
land 2
land 3
land 4
until Canvas/guideDlg
wait 1.9
shot 5-five.png
drag cell:-7,-10 cell:-6,-10
wait 2
shot 6-two.png
tap Canvas/guideDlg/box/next
until StroyDialogNew
wait 1
tap StroyDialogNew
until gone StroyDialogNew
land 5
land 6
until Canvas/guideDlg
wait 1.9
shot 7-crystal.png
drag cell:-7,0 cell:-6,-1
wait 2
shot 8-gap.png
drag cell:-6,-1 cell:-6,0
until gone Canvas/guideDlg
land 7
land 8
land 9
until Canvas/guideDlg
wait 1.4
shot 9-worker.png
press cell:-2,7    # by a slow finger
wait 0.8
release
wait 1
shot 10-hour.png
tap Canvas/guideDlg/box/next
wait 1.1
shot 11-site.png
drag cell:-2,7 cell:-2,6
until gone Canvas/guideDlg
END
lands $killed <<END
land 6
until Canvas/guideDlg
wait 1.9
drag cell:-7,0 cell:-6,-1
wait 2
kill
END
play 0 <<END
until StroyDialogNew 20
read
until gone Canvas/guideDlg 0.1
drag cell:-6,-1 cell:-5,-1
wait 1
shot 12-free.png
END

# The zoo's, for somebody who only taps the dark, and for one who carries a rabbit away before it comes: the chest is next.
zoo() { # WHAT THEY DO
    rm -r "$data/phone"
    play 0 <<END
store GuideId 100
record playInfo {"playerLevel":9,"tiLi":400,"storyList":[31,32,33,2390,2310],"firstImPage":[1,1,1]}
until PrefabmainPanel 20
wait 1
travel ZoomScene
until StroyDialogNew
read
until ZooAnimalUnLock
wait 1
tap 667,88
wait 0.6
$(cat)
until StroyDialogNew
wait 1
expect StroyDialogNew
END
}
zoo <<END
until Canvas/guideDlg
wait 6
shot 13-rabbits.png
tap 60,600
wait 8
shot 14-again.png
tap 60,600
END
zoo <<END
drag cell:-3,-4 cell:-6,-4 0.4
wait 4
shot 15-carried.png
END
