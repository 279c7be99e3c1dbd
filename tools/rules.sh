#!/usr/bin/env bash
# What the compiler can't see of the rules of this house. Says what breaks one, and then the build fails.
#     rules.sh ROOM…     the rooms under src/, in their order
set -uo pipefail
cd "$(dirname "$0")/.."
broken=0

# A room may use those before it, never those after it.
later=
for ((i = $#; i > 0; i--)); do
    room=${!i}
    if [[ $later && -d src/$room ]]; then
        grep -rnE "#include \"(${later%|})/" "src/$room" && broken=1
    fi
    later+="$room|"
done
((broken)) && echo "These rooms use one that comes after them: see 'rooms' in CMakeLists.txt." >&2

# Nothing in these folders knows a sister; what they share lies in the room itself. In all others, the engine's too, the arrows
# run one way.
for room in game/events game/maps game/games; do
    for sister in src/$room/*/; do
        [[ -d $sister ]] || continue
        grep -rnE "#include \"$room/[a-z]+/" "$sister" | grep -v "#include \"${sister#src/}" && sisters=1
    done
done
[[ ${sisters-} ]] && broken=1 && echo "These use a sister: let the one that is used declare a hook, or move what both need down." >&2
grep -roE '#include "(engine|game/[a-z]+)/[a-z]+/' src/engine/*/ src/game/*/*/ |
    sed -E 's,^src/(engine|game/[a-z]+)/([a-z]+)/.*"(.*)/$,\1/\2 \3,' | sort -u | tsort >/dev/null || {
    echo "These folders run in a circle." >&2
    broken=1
}
grep -ro --include='*.h' '#include "[^"]*' src | sed -E 's,^src/(.*):#include ",\1 ,' | tsort >/dev/null || {
    echo "These headers run in a circle." >&2
    broken=1
}

# A drawing's gradients count in percent: the picture maker takes a bare number for so many pixels, and the colours lie flat.
grep -roE '<(linear|radial)Gradient [^>]*' content/pictures/svg | grep -v userSpaceOnUse |
    grep -E ' (cx|cy|r|x1|x2|y1|y2)="(0?\.[0-9]*[1-9][0-9]*|[1-9][0-9.]*)"' >&2 && broken=1 && echo "Write 50% in place of 0.5." >&2

# What a source keeps for itself is private to it: of two types of one name, the program would take either for both.
mapfile -t headers < <(find src tests bench tools -name '*.h')
mapfile -t sources < <(find src tests bench tools -name '*.cpp')
awk '
    FNR == 1 { inside = private = 0 }
    FILENAME ~ /h$/ {
        if (/^(struct|class) [A-Za-z_]+;/ || /friend (struct|class) [A-Za-z_]+;/)
            declared[$NF]
        next
    }
    /^}/ { if (inside) inside = 0; else private = 0; next }
    inside { next }
    /^namespace.*{$/ { private = 1; next }
    !private && /^(struct|class|enum|union) / && !/^[^{]*;$/ {
        name = $2 == "class" ? $3 : $2
        if (name !~ /[^A-Za-z0-9_]/ && !(name ";" in declared)) {
            print FILENAME ":" FNR ": " name
            found = 1
        }
    }
    /^[^ ].*{$/ && !/, {$/ { inside = 1 }
    END { exit found }' "${headers[@]}" "${sources[@]}" || {
    echo "These types belong into an unnamed namespace." >&2
    broken=1
}

# Of two in headers each source sees only its own, and the linker takes one for both.
twins=$(grep -rhE --include='*.h' '^(struct|class|enum|union) ([^;]*$|.*\{)' src tests bench |
    awk '{ name = $2 == "class" ? $3 : $2 } name !~ /[^A-Za-z0-9_]/ { print name }' | sort | uniq -d)
[[ $twins ]] && broken=1 && echo "Two headers have a type of this name:" $twins >&2

# The engine knows a component by its line: one without it hears no tap and no message, neither do those that build on it.
awk '
    match($0, /COMPONENT\([A-Za-z]+/) { known[substr($0, RSTART + 10, RLENGTH - 10)] }
    /^ *(class|struct) [A-Za-z]+( final)? : public [A-Za-z]+/ {
        name = $2
        sub(/.* : public /, "")
        sub(/[^A-Za-z].*/, "")
        base[name] = $0
        isBase[$0]
        place[name] = FILENAME ":" FNR
    }
    END {
        for (name in base) {
            loses = !(name in isBase)
            for (top = base[name]; top in base && top != "Component"; top = base[top])
                loses = loses || top in known
            if (top != "Component" || name in known || !loses)
                continue
            print place[name] ": " name
            found = 1
        }
        exit found
    }' $(find src -name '*.h' -o -name '*.cpp') || {
    echo "These components need their line: COMPONENT(Class, Base, operations)." >&2
    broken=1
}
exit $broken
