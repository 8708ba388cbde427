import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync, statSync } from 'node:fs';
import { createRequire } from 'node:module';
import { dirname, join } from 'node:path';

const folder = dirname(createRequire(import.meta.url).resolve('electron/package.json'));

function installed(): string | undefined {
  if (!existsSync(join(folder, 'path.txt'))) return undefined;
  const path = join(folder, 'dist', readFileSync(join(folder, 'path.txt'), 'utf8').trim());
  return existsSync(path) ? path : undefined;
}

/** Whether Electron's program can be downloaded. The installed package contains only its types. */
async function isWithinReach(): Promise<boolean> {
  const { version } = JSON.parse(readFileSync(join(folder, 'package.json'), 'utf8')) as { version: string };
  const mirror = process.env.ELECTRON_MIRROR ?? 'https://github.com/electron/electron/releases/download/';
  const file = `electron-v${version}-${process.platform}-${process.arch}.zip`;
  try {
    const answer = await fetch(`${mirror}v${version}/${file}`, {
      method: 'HEAD',
      signal: AbortSignal.timeout(3000),
    });
    return answer.ok;
  } catch {
    return false;
  }
}

/** Linux kernel settings that forbid Chromium's sandbox, as on Ubuntu since 23.10. */
const FORBIDDING = {
  'kernel/apparmor_restrict_unprivileged_userns': '1',
  'kernel/unprivileged_userns_clone': '0',
  'user/max_user_namespaces': '0',
};

/** Whether Electron would exit because its sandbox is forbidden. Root needs none, and a setuid helper makes it work. */
function isSandboxForbidden(): boolean {
  if (process.platform !== 'linux' || process.getuid?.() === 0) return false;
  const helper = statSync(join(folder, 'dist/chrome-sandbox'), { throwIfNoEntry: false });
  if (helper?.uid === 0 && helper.mode & 0o4000) return false;
  return Object.entries(FORBIDDING).some(([name, value]) => {
    const file = join('/proc/sys', name);
    return existsSync(file) && readFileSync(file, 'utf8').trim() === value;
  });
}

/** Returns the path of Electron's program, or the reason why it can't be used. */
export async function findElectron(): Promise<{ path: string } | { reason: string }> {
  const hasDisplay = process.platform !== 'linux' || process.env.DISPLAY || process.env.WAYLAND_DISPLAY;
  if (process.env.BOLM_STANDIN_DISPLAY) return { reason: 'BOLM_STANDIN_DISPLAY asks for it' };
  if (!hasDisplay) return { reason: 'there is no display' };
  if (isSandboxForbidden()) return { reason: 'this system forbids the sandbox that Electron needs' };
  const path = installed();
  if (path) return { path };
  if (!(await isWithinReach())) return { reason: "Electron's program can't be downloaded here" };
  console.info("Downloading Electron's program, once …");
  const { status } = spawnSync(process.execPath, [join(folder, 'install.js')], {
    stdio: 'ignore',
    timeout: 600_000,
  });
  const fresh = status === 0 ? installed() : undefined;
  return fresh ? { path: fresh } : { reason: "the download of Electron's program failed" };
}
