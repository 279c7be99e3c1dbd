#!/bin/sh
# How the first three hours go: ten evenings of the honest player in tests/game/play/EveningTest.cpp, side by side.
#     tests/scripts/evenings.sh build/game_tests [FOLDER]     keeps what each evening tells in FOLDER
# For each level and each hour: the minute at which it comes (least, middle, most), the minutes without anything to do until
# then, and the coins and gems in hand.
tests=$(realpath "$1")
folder=${2:-$(mktemp -d)}
[ "$2" ] && mkdir -p "$2" || trap 'rm -rf "$folder"' EXIT
seq 10 | xargs -P 4 -I{} sh -c "HOURS=3 SEED={} '$tests' --gtest_filter='HonestPlayer.*' >'$folder/{}'"
cat "$folder"/[0-9]* | awk '
    /HasAnEvening/ && /RUN/ { evening = 1 }
    $1 == "minute" && evening { add($4 == level ? "hour " $2 / 60 : "level " sprintf("%2d", $4)); level = $4 }
    /^actions/ { evening = level = 0 }
    /^the next morning/ { mornings = mornings " " $5 }
    function add(row) {
        n = ++count[row]
        minutes[row, n] = $2; idle[row, n] = $6; coins[row, n] = $10; gems[row, n] = $12
    }
    function spread(values, row,    i, j, held, sorted) {
        for (i = 1; i <= count[row]; i++) {
            for (j = i; j > 1 && sorted[j - 1] > values[row, i] + 0; j--)
                sorted[j] = sorted[j - 1]
            sorted[j] = values[row, i] + 0
        }
        return sprintf("%5d %5d %5d", sorted[1], sorted[int((count[row] + 1) / 2)], sorted[count[row]])
    }
    END {
        print "            times        minute              idle             coins              gems"
        for (row in count)
            printf "%-12s %4d %s %s %s %s\n", row, count[row], spread(minutes, row), spread(idle, row), spread(coins, row), spread(gems, row) | "sort"
        close("sort")
        print "minutes of the next morning:" mornings
    }'
