#!/bin/sh
# Replaces the helper that watches the talk key: it prints each line that a test appends to the file `keys` next to it.
# Like the real helper, it ends with the application. Tests that let it crash read its process id from the file `pid`.

folder=${0%/*}
echo "$*" >>"$folder/watched"
[ "$1" = request ] && exit
echo $$ >"$folder/pid"
: >"$folder/keys"
tail -f --pid=$$ "$folder/keys" &
echo '{"type":"ready"}'
cat >/dev/null
