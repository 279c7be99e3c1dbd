#!/bin/sh
# How the days after the first evening go: ten players of each kind in tests/game/play/DaysTest.cpp, in one table.
#     DAYS=30 tests/scripts/days.sh build/game_tests [FOLDER]     keeps what each of them tells in FOLDER
# For each day the middle one of the ten, and what is new to them. A run that is in FOLDER
# already isn't repeated.
tests=$(realpath "$1")
folder=${2:-$(mktemp -d)}
[ "$2" ] && mkdir -p "$2" || trap 'rm -rf "$folder"' EXIT
export DAYS="${DAYS:-30}"
for who in eager casual slow; do
    seq 10 | xargs -P "${JOBS:-4}" -I{} sh -c "[ -s '$folder/$who-{}.txt' ] ||
        WHO=$who SEED={} '$tests' --gtest_filter='DaysTest*' >'$folder/$who-{}.txt'"
    echo "$who"
    awk '
        $1 == "day" { split($0, heads); columns = NF - 1 }
        FNR > 1 && $1 ~ /^[0-9]+$/ && $2 ~ /^[0-9]+$/ && NF >= columns {
            days = $1 > days ? $1 : days
            for (i = 2; i <= columns; i++)
                add($1 " " i, $i + 0)
            for (i = columns + 1; i <= NF && $i != "|"; i++)
                add($i, $1)
        }
        function add(what, number) { value[what, ++count[what]] = number }
        function middle(what,    i, j, sorted) {
            for (i = 1; i <= count[what]; i++) {
                for (j = i; j > 1 && sorted[j - 1] > value[what, i]; j--)
                    sorted[j] = sorted[j - 1]
                sorted[j] = value[what, i]
            }
            return sorted[int((count[what] + 1) / 2)]
        }
        END {
            for (what in count)
                if (what !~ / / && count[what] * 2 >= ARGC - 1)
                    news[middle(what)] = news[middle(what)] " " what
            for (i = 1; i <= columns; i++)
                printf "%8s", heads[i]
            print "  new"
            for (day = 1; day <= days; day++) {
                printf "%8d", day
                for (i = 2; i <= columns; i++)
                    printf "%8d", middle(day " " i)
                print " " news[day]
            }
        }' "$folder/$who"-*.txt
done
