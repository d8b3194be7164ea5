#!/usr/bin/env bash
# Runs the real client, sandbox and pack programs. Usage, on an X screen of 800 x 480: programs_test.sh BIN_FOLDER
set -euo pipefail
bin=$1
scratch=$(mktemp -d)
trap 'kill $(jobs -p) 2>/dev/null || true; wait; rm -rf "$scratch"' EXIT
unset SDL_VIDEODRIVER

fail() { echo "$*" >&2; exit 1; }

# refuses MESSAGE COMMAND...: the command must fail and say why.
refuses() {
    local output
    if output=$("${@:2}" 2>&1); then fail "should have failed: ${*:2}"; fi
    [[ $output == *"$1"* ]] || fail "expected \"$1\" in: $output"
}

# eventually DESCRIPTION COMMAND...
eventually() {
    for _ in $(seq 600); do
        "${@:2}" >/dev/null 2>&1 && return
        sleep 0.1
    done
    fail "waited in vain for $1"
}

# A pack that is kept in its own folder does not swallow itself.
mkdir -p "$scratch/art/sub"
printf four >"$scratch/art/sub/a.txt"
for _ in 1 2; do "$bin/orsol-pack" "$scratch/art/art.zip" "$scratch/art/"; done
[[ $("$bin/orsol-pack" "$scratch/art/art.zip") == $'4\tsub/a.txt' ]] || fail "the pack does not list what was put in"
refuses "not a whole pack" "$bin/orsol-pack" "$scratch/art/sub/a.txt"
touch "$scratch/art/sub/A.txt"
refuses "by case alone" "$bin/orsol-pack" "$scratch/art/art.zip" "$scratch/art"

"$bin/orsol-sandbox" --config config/sandbox.json --data-dir "$scratch/server" --port 0 >"$scratch/greeting" &
server=$!
eventually "the server" grep -q '^listening on http://127.0.0.1:[0-9]' "$scratch/greeting"
sed "s|http://127.0.0.1:[0-9]*|$(cut -d' ' -f3 "$scratch/greeting")|" config/sandbox.json >"$scratch/good.json"
sed 's|"body_iv": "|&too long|' "$scratch/good.json" >"$scratch/bad.json"
client=("$bin/orsol" --data-dir "$scratch/client" --config)

refuses body_iv "${client[@]}" "$scratch/bad.json"
refuses "No display" env -u DISPLAY -u WAYLAND_DISPLAY XDG_RUNTIME_DIR="$scratch" "${client[@]}" "$scratch/good.json"
refuses "OpenGL ES 3.0" env SDL_VIDEODRIVER=dummy "${client[@]}" "$scratch/good.json"

# By the end of a warm-up the driver has kept the shaders.
MESA_SHADER_CACHE_DIR=$scratch/shaders "$bin/orsol" --warm-up
[[ $(find "$scratch/shaders" -mindepth 2 -type f -print -quit) ]] || fail "no shader was kept"

# With no sound device the game still reaches the title, which fetches its music.
SDL_AUDIODRIVER=none "${client[@]}" "$scratch/good.json" &
game=$!
eventually "the window" xdotool search --onlyvisible --class orsol
eval "$(xdotool search --onlyvisible --class orsol getwindowgeometry --shell)"
((X >= 0 && Y >= 0 && X + WIDTH <= 800 && Y + HEIGHT <= 480 && WIDTH > 700)) ||
    fail "the screen does not show the whole window: $WIDTH x $HEIGHT at $X, $Y"
eventually "the title's music" compgen -G "$scratch/client/cache/packs/sound*bgm*/*.zip"

# Without a folder of the player's choice, the account on a server that is not the shipped sandbox has one of its own.
XDG_DATA_HOME=$scratch/data XDG_CACHE_HOME=$scratch/cache "$bin/orsol" --config "$scratch/good.json" &
guest=$!
eventually "the guest's account" compgen -G "$scratch/data/orsol/servers/*/store.sqlite"
[[ ! -e $scratch/data/orsol/store.sqlite ]] || fail "the sandbox's account is in use elsewhere"

# A connection that is left open holds up neither the server's other callers nor its end.
exec 3<>"/dev/tcp/127.0.0.1/$(grep -o '[0-9]*$' "$scratch/greeting")"

for program in $game $guest $server; do
    kill -TERM "$program"
    timeout 10 tail -f /dev/null --pid="$program" || fail "a program does not end"
    wait "$program" || fail "a program did not end cleanly"
done
