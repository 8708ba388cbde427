/**
 * `npm run build:helpers` builds the native programs with which agents point, type and read controls. Each system
 * builds only its own: macOS needs Xcode's command line tools, Windows already includes a compiler.
 */
import { execFileSync } from 'node:child_process';
import { mkdirSync, readdirSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { nativePrograms } from './installer/config';

const root = fileURLToPath(new URL('..', import.meta.url));
const native = join(root, 'native');
/**
 * Throws if the program fails, which stops the whole build. Arguments are passed without a shell,
 * so paths with spaces need no quotes.
 */
const run = (program: string, args: string[]) => execFileSync(program, args, { stdio: 'inherit' });
/**
 * Looks only at the folder itself, not at its subfolders. On the Mac, this keeps the programs' own
 * sources apart.
 */
const sources = (folder: string, type: string) =>
  readdirSync(folder)
    .filter((name) => name.endsWith(type))
    .map((name) => join(folder, name));

/** Builds a universal program for both Apple silicon and Intel. */
function buildForMac(name: string): void {
  const program = join(native, 'bin', name);
  // Files directly in `native/mac` are shared and compiled into each program; the subfolder with
  // the program's name adds its own.
  const files = [...sources(join(native, 'mac'), '.swift'), ...sources(join(native, 'mac', name), '.swift')];
  // The compiler runs once per processor type, and `lipo` then joins the two results into one
  // file. The halves are deleted afterwards, so that only the joined program stays in `bin`.
  const halves = ['arm64', 'x86_64'].map((processor) => {
    const half = `${program}-${processor}`;
    run('xcrun', ['swiftc', '-O', '-target', `${processor}-apple-macos12`, '-o', half, ...files]);
    return half;
  });
  run('xcrun', ['lipo', '-create', '-output', program, ...halves]);
  for (const half of halves) rmSync(half);
}

function buildForWindows(): void {
  const windows = process.env.SystemRoot ?? 'C:\\Windows';
  const framework = join(windows, 'Microsoft.NET', 'Framework64', 'v4.0.30319');
  // Named without a folder, so the compiler searches for them in the `/lib` folders below. The
  // Windows metadata files are given with their full paths instead.
  const libraries = [
    'System.Web.Extensions',
    'System.Drawing',
    'WindowsBase',
    'UIAutomationClient',
    'UIAutomationTypes',
    'System.Runtime',
    'System.Runtime.WindowsRuntime',
    'System.Runtime.InteropServices.WindowsRuntime',
  ].map((name) => `${name}.dll`);
  const system = ['Foundation', 'Globalization', 'Graphics', 'Media', 'Storage'].map((name) =>
    join(windows, 'System32', 'WinMetadata', `Windows.${name}.winmd`),
  );
  // Code page 65001 makes the compiler read the sources as UTF-8. The output's name must match the
  // one in `nativePrograms`, since the installer looks for it there.
  run(join(framework, 'csc.exe'), [
    '/nologo',
    '/optimize',
    '/codepage:65001',
    `/lib:${framework},${join(framework, 'WPF')}`,
    ...[...libraries, ...system].map((file) => `/reference:${file}`),
    `/out:${join(native, 'bin', 'win', 'os-helper.exe')}`,
    ...sources(join(native, 'windows'), '.cs'),
  ]);
}

// Has to come first, because the compilers write into this folder. It also creates `bin` for the
// Mac programs and does nothing if the folders exist.
mkdirSync(join(native, 'bin', 'win'), { recursive: true });
if (process.platform === 'darwin') for (const name of nativePrograms('darwin', root)) buildForMac(name);
else if (process.platform === 'win32') buildForWindows();
else console.info('The native helpers are for macOS and Windows; nothing to build here.');
