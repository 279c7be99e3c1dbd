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
exit $broken
