#!/bin/sh
# Stands in for the program that hears the talk key: prints each line that is written to the file `keys` beside it.
# It ends with the application, as the real one does; `pid` is for tests that let it crash.

folder=${0%/*}
echo "$*" >>"$folder/watched"
[ "$1" = request ] && exit
echo $$ >"$folder/pid"
: >"$folder/keys"
tail -f --pid=$$ "$folder/keys" &
echo '{"type":"ready"}'
cat >/dev/null
