#!/usr/bin/env bash
# Checks that every source and every header compiles by itself: shows what a file forgot to include.
source "$(dirname "$0")/setup.sh"
build alone all
