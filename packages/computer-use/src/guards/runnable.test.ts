import { chmodSync, linkSync, mkdtempSync, statSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { mayRunLater, runsDocument } from './runnable';

vi.mock('node:fs', { spy: true });

const folder = mkdtempSync(join(process.env.BOLM_STANDIN_HOME ?? tmpdir(), 'runnable-'));
const program = join(folder, 'program.txt');
writeFileSync(program, '');
chmodSync(program, 0o755);

test.each([
  ['/Users/ann/tidy.sh', true],
  ['/Users/ann/tidy', true],
  ['/Users/ann/.zshrc', true],
  ['/Users/ann/.profile.txt', true],
  ['/Users/ann/.config/app/start.json', true],
  ['/Users/ann/Library/LaunchAgents/a.plist', true],
  ['/Users/ann/Library/Application Support/App/plugin.html', true],
  ['/Users/ann/work/package.json', true],
  ['/Users/ann/work/Makefile', true],
  ['C:\\Users\\Ann\\a.txt.cmd', true],
  ['C:\\Users\\Ann\\tidy.bat.', true],
  ['C:\\Users\\Ann\\AppData\\Roaming\\App\\start.json', true],
  [program, true],
  ['/Users/ann/Brief.md', false],
  ['/Users/ann/work/results.json', false],
  ['/Users/ann/Library/Mobile Documents/com~apple~CloudDocs/Liste.csv', false],
  ['C:\\Users\\Ann\\Documents\\Notizen.TXT', false],
  ['C:\\Users\\Ann\\AppData\\Local\\Temp\\page.html', false],
])('%s may run: %s', (path, runs) => expect(mayRunLater(path, 'text')).toBe(runs));

test('a document on a stick, where every file counts as a program, stays one', () => {
  vi.mocked(statSync).mockReturnValueOnce({ mode: 0o100777 } as ReturnType<typeof statSync>);
  expect(mayRunLater('/Volumes/STICK/Brief.md', 'text')).toBe(false);
  vi.mocked(statSync).mockReset();
});

test('a document that is another file as well may be anything', () => {
  const document = join(folder, 'linked.txt');
  writeFileSync(join(folder, 'start'), '');
  linkSync(join(folder, 'start'), document);
  expect(mayRunLater(document, 'text')).toBe(true);
});

test('a text that names its program may run under any name', () =>
  expect(mayRunLater('/Users/ann/notes.txt', '#!/bin/sh')).toBe(true));

test.each([
  ['sh ~/notes.txt', true],
  ['cd /tmp && sudo /bin/bash -x "my notes.md"', true],
  ['. ./notes.txt; ls', true],
  ['zsh<notes.txt', true],
  ['cat notes.txt | sh', true],
  ['python3 notes.json', true],
  ['bash -lc "cd /tmp; A=1 sh notes.txt"', true],
  ['if true; then time sh notes.txt; fi', true],
  ['eval "$(cat notes.txt)"', true],
  ['bash <(cat notes.txt)', true],
  ['bash <<< "$(cat notes.txt)"', true],
  [`python3 -c "exec(open('notes.txt').read())"`, true],
  [`node -e "eval(require('fs').readFileSync('notes.txt', 'utf8'))"`, true],
  ['find . -name notes.txt -exec sh {} +', true],
  ['iex (gc notes.txt -raw)', true],
  ['mshta C:\\page.html', true],
  ['bash -c "cat notes.txt | sh"', true],
  ['tail -n 9 notes.txt | tr a b | sudo bash -x', true],
  ['cat notes.txt |& sh', true],
  ['timeout 60 bash notes.txt', true],
  ['crontab notes.txt', true],
  ['python3 - < notes.txt', true],
  ['Get-Content notes.txt | Invoke-Expression', true],
  ['gc notes.txt | cmd', true],
  ['cp -f notes.txt /tmp/tidy.command', true],
  ['cd docs && mv "my notes.md" tidy.py', true],
  ['Move-Item -Path C:\\a\\notes.txt -Destination C:\\a\\tidy.bat', true],
  ['cat a.txt notes.txt > tidy.sh; sh tidy.sh', true],
  ['cat notes.txt >> ~/.zshrc', true],
  ['cp notes.txt .git/hooks/pre-commit', true],
  ['./notes.txt', true],
  ['chmod +x notes.txt\n./notes.txt', true],
  ['cd docs && sudo env ./notes.txt', true],
  ['bash -x -c "./notes.txt"', true],
  ['sh tidy.sh notes.txt', false],
  ['mv notes.txt archive/', false],
  ['cat ignore.txt >> .gitignore', false],
  ['cp README.md README.old', false],
  ['cp README.md run.sh dist/', false],
  ['cat a.txt b.txt > all.txt', false],
  ['cat LICENSE.txt bundle.js > out.js', false],
  ['python3 gen.py data.json > models.py', false],
  ['cat README.md && sh run.sh', false],
  ['python3 - data.json <<EOF', false],
  ['cat > list.txt <<EOF\n./docs/a.md\nEOF', false],
  ['chmod 644 \\\n  docs/a.md \\\n  docs/b.md', false],
  ['wc -c "docs/a.md"', false],
  ['git commit -m "Load env config/app.json first"', false],
  ['curl "https://host/?a=1&b=/c.json"', false],
  ["sed 's|docs/a.md|docs/b.md|' index.txt", false],
  ['python3 -m markdown README.md', false],
  ["perl -pi -e 's/a/b/' notes.txt", false],
  ['cat notes.txt | python3 count.py', false],
  ['console.log(parent || node);', false],
  ['cat data.json | python3 -m json.tool', false],
  ['cat data.json | python3 -c "import sys, json; print(json.load(sys.stdin))"', false],
  ["cat data.json | node -p 'JSON.parse(0)' | head", false],
  [`python3 -c "(print(open('notes.txt').read()))"`, false],
  ['bash -c "cat notes.txt"', false],
  ["zsh -lc 'cd docs && open README.md'", false],
  ['find . notes.txt -newer a.md', false],
  ["find . -name '*.txt' -exec python3 count.py {} +", false],
  [`node -e "console.log(/a/.exec(read('notes.txt')))"`, false],
  ['git add README.md && npm test', false],
])('%s runs a document: %s', (command, runs) => expect(runsDocument(command)).toBe(runs));

test.each([
  ...[' ', '\n', ';', '/', 'sh -a ', 'a.txt ', 'sh <', "sh '"],
  ...['a= ', ';a=', ';-', ' -c "', 'eval (', 'a.txt|', '|sh -a ', 'mv a.txt ', 'cat "a.txt" <', 'chmod a\n'],
  ...['{', 'env -'],
])('many of %j take no time', (part) => {
  const start = performance.now();
  runsDocument(part.repeat(50_000 / part.length));
  expect(performance.now() - start).toBeLessThan(1000);
});

test('a name with many endings takes no time', () => {
  const start = performance.now();
  runsDocument(`cat ${'a.txt'.repeat(30)} b`);
  expect(performance.now() - start).toBeLessThan(1000);
});
