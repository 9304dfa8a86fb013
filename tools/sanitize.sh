#!/usr/bin/env bash
# Runs the tests with the address and undefined-behaviour sanitizers.
source "$(dirname "$0")/setup.sh"
build sanitize all
ctest --test-dir build/sanitize --output-on-failure -j "$(nproc)" -LE slow
