#!/usr/bin/env bash
# Feeds random and damaged data to each reader in tests/fuzz, for 10 seconds each: tools/fuzz.sh [SECONDS].
# Then hostile processes attack a running host for the same time.
# Inputs that reach new code are kept in build/fuzz/learnt for the next run, inputs that cause a failure in build/fuzz/found.
source "$(dirname "$0")/setup.sh"
build fuzz fuzzers
mkdir -p build/fuzz/found
for source in tests/fuzz/*.cpp; do
    name=$(basename "$source" .cpp)
    learnt=build/fuzz/learnt/$name
    mkdir -p "$learnt"
    [ -d "tests/fuzz/$name" ] && examples=tests/fuzz/$name || examples=
    if ! build/fuzz/tests/fuzz/"$name" -max_total_time="${1:-10}" -timeout=5 -rss_limit_mb=1024 \
        -artifact_prefix=build/fuzz/found/ "$learnt" $examples >build/fuzz/"$name".log 2>&1; then
        tail -n 40 build/fuzz/"$name".log >&2
        exit 1
    fi
    echo "$name: $(grep -a '^Done' build/fuzz/"$name".log)"
done
build play attack
build/play/tests/attack "${1:-10}"
