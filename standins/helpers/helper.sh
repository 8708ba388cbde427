#!/bin/sh
# Replaces the native helpers and some system programs in tests, which link it under their names. It appends each call
# to the file `calls`. It prints the file `<program> <first argument>.json` if there is one, or else typical output.

program=${0##*/}
folder=${0%/*}
{
  printf '\036%s\037' "$program"
  for argument; do printf '%s\037' "$argument"; done
  cat
} >>"$folder/calls"

other="$folder/$program $1.json"
if [ -e "$other" ]; then
  cat "$other"
  exit
fi

editor='"pid": 700, "name": "Editor", "bundle": "example.editor"'
place='"x": 100, "y": 100, "width": 800, "height": 600'
size='"width": 1512, "height": 982'
notch='"notch": {"left": 664, "right": 848, "height": 32}'
button='{"label": "Save", "role": "button", "x": 120, "y": 140, "width": 80, "height": 24}'

case "$program $1" in
  'osascript -l' | 'os-helper.exe snapshot')
    echo "{\"front\": {$editor}, \"windows\": [{$editor, \"layer\": 0, \"alpha\": 1, $place}]}" ;;
  'scan-elements --ocr' | 'os-helper.exe scan') echo "{\"app\": \"Editor\", \"elements\": [$button]}" ;;
  'screen-info ') echo "{\"displays\": [{\"id\": 1, $size, $notch, \"room\": {\"left\": 300, \"right\": 200}}]}" ;;
  'native-access ') echo '{"accessibility": true, "input": true, "keys": true, "screen": true}' ;;
  'os-helper.exe windows') echo '{"windows": [{"id": 700, "app": "Editor", "title": "Letter"}]}' ;;
  'os-helper.exe focused') echo '{"app": "Editor", "title": "Letter"}' ;;
  *) echo '{"ok": true}' ;;
esac
