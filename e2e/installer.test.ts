/*
 * Packs the application for Linux into a temporary folder and checks the result: the archive's
 * content, a loadable dependency, the fuses and a start from the extracted archive. `beforeAll`
 * fills `packed` and `archive`, which the Linux tests read, while the Mac test makes its own build
 * in a subfolder. Both builds use small placeholder files instead of Electron, so the last test
 * starts the application's extracted code through `startSignedIn` and not the packed program.
 * `afterAll` deletes the folder with everything in it.
 */
import { chmodSync, mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:http';
import { createRequire } from 'node:module';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { extractAll, listPackage } from '@electron/asar';
import { build, Platform, type TargetConfiguration } from 'electron-builder';
import { afterAll, beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { installerConfig } from '../scripts/installer/config';
import { startSignedIn } from './person';

const root = fileURLToPath(new URL('..', import.meta.url));
const folder = mkdtempSync(join(tmpdir(), 'bolm-installer-'));
const packed = join(folder, 'linux-unpacked');
const archive = join(packed, 'resources/app.asar');

/** The text before Electron's fuses (build-time switches). Two bytes follow, then "0" or "1" for each fuse. */
const FUSES = 'dL7pKGdnNz796PbbjQWNKmHXBZaB9tsX';

/** Creates a placeholder for Electron, which isn't available on every machine. The installer treats both alike. */
function standinForElectron(): string {
  const dist = join(folder, 'electron');
  mkdirSync(join(dist, 'locales'), { recursive: true });
  // The second byte, 9, equals the number of zeros after it. Since each fuse starts at 0, a 1 in
  // the packed program must have been set by the build.
  writeFileSync(join(dist, 'electron'), `#!/bin/sh\n# ${FUSES}\x01\x09000000000\n`);
  chmodSync(join(dist, 'electron'), 0o755);
  for (const file of ['LICENSE', 'locales/de.pak', 'locales/en-US.pak', 'locales/fr.pak'])
    writeFileSync(join(dist, file), '');
  return dist;
}

beforeAll(async () => {
  const updateUrl = 'https://updates.example/bolm';
  const config = installerConfig({ platform: 'linux', root, updateUrl });
  // Replaces just the output folder, so that the build doesn't write into the project. The other
  // directories stay as configured.
  const directories = { ...config.directories, output: folder };
  // The `dir` target stops at the unpacked folder, which the tests can read directly, and
  // `publish: 'never'` keeps the build from uploading it.
  await build({
    projectDir: root,
    targets: Platform.LINUX.createTarget('dir'),
    publish: 'never',
    config: { ...config, directories, electronDist: standinForElectron() },
  });
});
afterAll(() => rmSync(folder, { recursive: true, force: true }));

test('the installer contains the application and its dependencies, but no development files', () => {
  // Listed paths begin with a slash, so `split` yields an empty first part, which `slice(1, 3)`
  // drops: `/out/main/index.js` becomes `['out', 'main']`.
  const places = listPackage(archive, { isPack: false }).map((file) => file.split('/').slice(1, 3));
  expect([...new Set(places.map(([top]) => top))].sort()).toEqual([
    'node_modules',
    'out',
    'package.json',
    'resources',
  ]);
  // The folder `/out` is listed as well. It has no second part, which explains the empty text
  // among the expected names.
  expect([...new Set(places.filter(([top]) => top === 'out').map(([, part]) => part ?? ''))].sort()).toEqual([
    '',
    'bridges',
    'main',
    'renderer',
  ]);
  expect(
    listPackage(archive, { isPack: false }).filter((file) => /standin|\.test\.|\.map$|\.ts$/.test(file)),
  ).toEqual([]);
  expect(readdirSync(join(packed, 'resources')).sort()).toEqual([
    'app-update.yml',
    'app.asar',
    'bolm-pling.wav',
  ]);
  expect(readFileSync(join(packed, 'resources/app-update.yml'), 'utf8')).toContain(
    'url: https://updates.example/bolm',
  );
});

test('the packed 1Password client loads with all its dependencies', () => {
  const copy = join(folder, 'loose');
  // Plain Node can't load modules from inside an asar archive, hence the extracted copy. It lies
  // outside the project, so a dependency that wasn't packed isn't found in the project's own
  // `node_modules` by accident.
  extractAll(archive, copy);
  const sdk = createRequire(join(copy, 'package.json'))('@1password/sdk');
  expect(sdk.createClient).toBeTypeOf('function');
});

test('the installed program can’t be made to run other code', () => {
  // `latin1` turns each byte into exactly one character, so the positions below count bytes, even
  // in a binary file.
  const program = readFileSync(join(packed, 'zavi-bolm'), 'latin1');
  const fuses = program.slice(program.indexOf(FUSES) + FUSES.length + 2).trim();
  // The fuses in their order: run as Node, encrypt cookies, accept NODE_OPTIONS, accept `--inspect`, check the archive,
  // load only the archive, use another V8 snapshot for the main process, grant extra rights to file:// pages.
  expect(fuses.slice(0, 8)).toBe('01001101');
});

test('the Mac application is signed for each processor type, even without a certificate', async () => {
  const dist = join(folder, 'electron-mac');
  // Creates missing parent folders, so the files can be written in any order. The executable mode
  // matters for `codesign`, which the build has to run.
  const put = (file: string, text = '') => {
    mkdirSync(dirname(join(dist, file)), { recursive: true });
    writeFileSync(join(dist, file), text, { mode: 0o755 });
  };
  const info = '<plist version="1.0"><dict/></plist>';
  const frameworks = 'Electron.app/Contents/Frameworks';
  put('Electron.app/Contents/Info.plist', info);
  put('Electron.app/Contents/MacOS/Electron');
  put(`${frameworks}/Electron Helper.app/Contents/Info.plist`, info);
  put(`${frameworks}/Electron Helper.app/Contents/MacOS/Electron Helper`);
  put(`${frameworks}/Electron Framework.framework/Electron Framework`, `${FUSES}\x01\x09000000000`);
  put(`${frameworks}/Electron Framework.framework/Versions/A/Resources/de.lproj/locale.pak`);
  put('icon.icns', 'icns');
  // The native programs can only be built on a Mac, so their folder gets an empty file instead.
  put('native/mac/none');
  // Replaces macOS's signing tool with a script that records which applications are signed.
  put('bin/codesign', `#!/bin/sh\nfor app; do :; done; echo "$app" >> '${dist}/signed'`);
  // With this folder first in `PATH`, the recording script is found before a real `codesign`. Its
  // empty loop leaves `app` set to the last argument, which is the path being signed.
  vi.stubEnv('PATH', `${dist}/bin:${process.env.PATH}`);

  // Here the root is the placeholder folder, while `projectDir` below is still the real project.
  const config = installerConfig({ platform: 'darwin', root: dist, updateUrl: 'https://updates.example' });
  // Builds plain folders, because disk images can only be built on a Mac.
  const target = [config.mac!.target!]
    .flat()
    .map((one) => ({ ...(one as TargetConfiguration), target: 'dir' }));
  // `identity: null` turns off electron-builder's signing with a certificate, yet both
  // applications must still show up in `signed`.
  await build({
    projectDir: root,
    targets: Platform.MAC.createTarget(),
    publish: 'never',
    config: {
      ...config,
      directories: { ...config.directories, output: dist },
      electronDist: dist,
      mac: { ...config.mac, target, icon: join(dist, 'icon.icns'), identity: null },
    },
  });
  // Restores `PATH`, so that later tests don't run the recording script.
  vi.unstubAllEnvs();
  // The script appends one line per call, so a missing or repeated signature changes this list.
  expect(readFileSync(join(dist, 'signed'), 'utf8').trim().split('\n').sort()).toEqual([
    join(dist, 'mac-arm64/Zavi Bolm.app'),
    join(dist, 'mac/Zavi Bolm.app'),
  ]);
});

test('the application starts from the packed archive alone, signs in and checks for updates', async () => {
  // Each request gets the same answer, whatever its path. The test expects the status `none`, so
  // 0.0.1 must not count as newer than the application.
  const feed = createServer((_request, response) => {
    response.end('version: 0.0.1\nfiles: []\npath: none\nsha512: none\nreleaseDate: 2026-01-01\n');
  });
  // Port 0 lets the system choose a free port. It can be read from `feed.address()` only once the
  // server listens, so this has to finish before the start below.
  await new Promise<void>((done) => feed.listen(0, '127.0.0.1', done));
  onTestFinished(() => void feed.close());
  const installed = join(packed, 'resources/app');
  extractAll(archive, installed);
  const { page } = await startSignedIn({
    program: join(installed, 'out/main/index.js'),
    env: {
      BOLM_STANDIN_PACKAGED: '1',
      // On Linux, only an installed AppImage can update itself.
      APPIMAGE: join(installed, 'Zavi.AppImage'),
      ZAVI_BOLM_UPDATE_URL: `http://127.0.0.1:${(feed.address() as AddressInfo).port}`,
    },
  });
  await page.evaluate(() => window.bolmBridge?.update.check());
  await expect
    .poll(() => page.evaluate(() => window.bolmBridge?.update.get()))
    .toMatchObject({ status: 'none', version: '0.0.1' });
});
