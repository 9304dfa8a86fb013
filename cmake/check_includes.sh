#!/bin/sh
# Prints each include that the rules don't allow, with file and line: check_includes.sh RULES, run in src/.
# Each line of RULES names a folder, then the folders whose headers it may include. A folder without a rule is an error,
# because it wouldn't be compiled.
grep -rn '^#include [<"]' --include='*.h' --include='*.cpp' */ | awk -F '[:<>"]' '
    function folder(path, parts) {
        split(path, parts, "/")
        return parts[1] == "engine" ? parts[1] "/" parts[2] : parts[1]
    }
    FILENAME != "-" {
        count = split($0, folders, " ")
        known[folders[1]] = 1
        for (i = 1; i <= count; i++) allowed[folders[1], folders[i]]
        next
    }
    !(folder($1) in known) && !(folder($1) in named) {
        printf "src/%s: error: this folder is missing in src/CMakeLists.txt\n", folder($1)
        named[folder($1)] = refused = 1
    }
    /#include </ && !(folder($4) in known) { next } # a header of a library
    !((folder($1), folder($4)) in allowed) {
        printf "src/%s:%d: error: %s may not include %s, see src/CMakeLists.txt\n", $1, $2, folder($1), $4
        refused = 1
    }
    END { exit refused }' "$1" -
