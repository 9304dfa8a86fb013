#!/usr/bin/env bash
# Compiles every source and every header alone. This finds files that forgot an include.
source "$(dirname "$0")/setup.sh"
build alone all
