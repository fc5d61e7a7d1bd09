/**
 * Puts the new version into the place of the old one, once the application has ended, and starts it. The old version
 * comes back when that fails, or when the new one ends before it has shown its page.
 * Plain enough for the old bash of macOS. Everything that varies comes as an argument, so that no name is ever code.
 */
export const buildSwapScript = (): string => `#!/bin/bash
set -u
pid=$1
app=$2
new=$3
folder=$4
relaunch=\${6:-1}
zip=\${7:-}
outcome=\${8:-/dev/null}
backup="$app.quorix-old-$$"
exec >>"$5" 2>&1

say() { echo "[quorix-swap] $*"; }
is_running() {
  kill -0 "$1" 2>/dev/null || return 1
  case "$(ps -o state= -p "$1" | tr -d ' ')" in Z*) return 1 ;; esac
  # It may have gone between the two questions.
  kill -0 "$1" 2>/dev/null
}
# Asked of the processes too: the program that opens it can give up on an application that starts all the same.
is_up() {
  is_running "$opened" && return 0
  case "$(ps -axo command=)" in *"$app/Contents/"*) return 0 ;; esac
  return 1
}
start_old() {
  rm -rf "$folder"
  if [ "$relaunch" = 1 ]; then open "$app"; fi
  exit 1
}

say "$(date) pid=$pid app=$app new=$new"
probes=900
while [ "$probes" -gt 0 ] && is_running "$pid"; do
  sleep 0.2
  probes=$((probes - 1))
done
if is_running "$pid"; then
  say "timeout waiting for app to exit"
  rm -rf "$folder"
  echo timeout >"$outcome"
  exit 1
fi

rm -rf "$backup"
if ! mv "$app" "$backup"; then
  say "move old app failed (permission?)"
  echo move >"$outcome"
  start_old
fi
if ! mv "$new" "$app"; then
  say "move new app failed, restoring old app"
  echo move >"$outcome"
  mv "$backup" "$app"
  start_old
fi
xattr -dr com.apple.quarantine "$app" 2>/dev/null

if [ "$relaunch" = 1 ]; then
  sleep 0.5
  echo starting >"$outcome"
  # Ends with the application that it opens, or at once when that can't be started.
  open -W "$app" &
  opened=$!
  probes=300
  while [ -f "$outcome" ] && [ "$probes" -gt 0 ] && is_up; do
    sleep 0.2
    probes=$((probes - 1))
  done
  if [ -f "$outcome" ] && ! is_up; then
    say "new app did not start, restoring old app"
    echo start >"$outcome"
    rm -rf "$folder"
    mv "$app" "$folder"
    mv "$backup" "$app"
    start_old
  fi
  rm -f "$outcome"
  kill "$opened" 2>/dev/null
fi

rm -rf "$backup" "$folder"
if [ -n "$zip" ]; then rm -f "$zip"; fi
say "replaced ok"
say "done"
exit 0
`
