#!/usr/bin/env bash
# Tries ./run in a small project of its own.
set -euo pipefail
scratch=$(mktemp -d)
trap 'rm -rf "$scratch"' EXIT

# expect TEXT COMMAND...
expect() {
    local output
    output=$("${@:2}" 2>&1) && [[ $output == *"$1"* ]] || { echo "expected \"$1\" of ${*:2}: $output" >&2; exit 1; }
}

project="$scratch/a & b (1)"
mkdir -p "$project"/{assets,cmake}
cp run CMakePresets.json "$project"
touch "$project/cmake/packages.txt"
cat >"$project/CMakeLists.txt" <<'END'
cmake_minimum_required(VERSION 3.25)
project(small LANGUAGES NONE)
file(CREATE_LINK ${CMAKE_SOURCE_DIR}/assets ${CMAKE_BINARY_DIR}/assets SYMBOLIC)
add_custom_target(content ALL COMMAND ${CMAKE_COMMAND} -E echo "built from <${CMAKE_SOURCE_DIR}>" VERBATIM)
add_custom_target(orsol)
add_custom_target(orsol-sandbox)
END

# A project that was built elsewhere is built from where it is now.
expect "<$project>" "$project/run" build
for move in "cp -r" "cp -rL" mv; do
    $move "$project" "$scratch/$move"
    expect "<$scratch/$move>" "$scratch/$move/run" build
done

# The game also starts when no package can be installed, and so without a picture picker.
project=$scratch/mv
echo missing >"$project/cmake/packages.txt"
mkdir "$project/build/bin" "$scratch/programs"
echo 'echo listening' >"$project/build/bin/orsol-sandbox"
echo 'echo "played with $*"' >"$project/build/bin/orsol"
for program in dpkg-query apt-get sudo; do echo 'exit 1' >"$scratch/programs/$program"; done
chmod +x "$project"/build/bin/* "$scratch"/programs/*
type() { :; } # So ./run finds no picker.
export -f type
export PATH=$scratch/programs:$PATH
expect "played with --viewer" "$project/run" --viewer
