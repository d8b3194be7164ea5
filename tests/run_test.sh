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
mkdir -p "$project"/{assets,cmake,tests/screens}
cp run CMakePresets.json "$project"
touch "$project/cmake/packages.txt"
cat >"$project/CMakeLists.txt" <<'END'
cmake_minimum_required(VERSION 3.25)
project(small LANGUAGES NONE)
file(CREATE_LINK ${CMAKE_SOURCE_DIR}/assets ${CMAKE_BINARY_DIR}/assets SYMBOLIC)
add_custom_target(content ALL COMMAND ${CMAKE_COMMAND} -E echo "built from <${CMAKE_SOURCE_DIR}>" VERBATIM)
add_custom_target(alone COMMAND mkdir busy COMMAND sleep 0.3 COMMAND rmdir busy)
add_custom_target(orsol)
add_custom_target(orsol-sandbox)
enable_testing()
add_test(NAME viewer COMMAND ${CMAKE_COMMAND} -E true)
END
echo 'INSTANTIATE_TEST_SUITE_P(, Faults, testing::Bool());' >"$project/tests/screens/viewer_test.cpp"

# A test is found by its name, and not by that of its file.
expect "100% tests passed" "$project/run" test -R viewer

# A project that was built elsewhere is built from where it is now.
expect "<$project>" "$project/run" build
expect "Another name avoids that" "$project/run" build
# Two builds at once take turns.
expect "" "$project/run" build alone &
expect "" "$project/run" build alone
wait $!
for move in "cp -r" "cp -rL" mv; do
    $move "$project" "$scratch/$move"
    expect "<$scratch/$move>" "$scratch/$move/run" build
done

# The game also starts when a package cannot be installed, and without a picture picker. Only the first is worth a
# password, and one.
project=$scratch/mv
mkdir "$project/build/bin" "$scratch/programs"
echo 'echo listening; exec sleep 60' >"$project/build/bin/orsol-sandbox"
echo 'echo "played with $*"' >"$project/build/bin/orsol"
for program in dpkg-query apt-get; do echo 'exit 1' >"$scratch/programs/$program"; done
echo "echo sudo \$1 >>$scratch/asked; exit 1" >"$scratch/programs/sudo"
chmod +x "$project"/build/bin/* "$scratch"/programs/*
type() { :; } # So ./run finds no picker.
export -f type
export PATH=$scratch/programs:$PATH
player=()
((EUID)) || { chown -R nobody "$scratch" && player=(setpriv --reuid=nobody --clear-groups); }
cd "$scratch" # The project may lie where that user has no way in.
echo missing >"$project/cmake/packages.txt"
expect "install --no-install-recommends missing" "${player[@]}" "$project/run"
: >"$project/cmake/packages.txt"
expect "played with --viewer" "${player[@]}" "$project/run" --viewer
asked=$(xargs <"$scratch/asked")
[[ $asked == "sudo env sudo -n" ]] || { echo "a password was asked for by: $asked" >&2; exit 1; }
