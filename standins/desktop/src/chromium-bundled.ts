import { spawnSync } from 'node:child_process';
import {
  createReadStream,
  createWriteStream,
  existsSync,
  mkdirSync,
  mkdtempSync,
  readFileSync,
  renameSync,
  rmSync,
  writeFileSync,
} from 'node:fs';
import { dirname, join, resolve } from 'node:path';
import { pipeline } from 'node:stream/promises';
import { fileURLToPath } from 'node:url';
import { createBrotliDecompress } from 'node:zlib';

export interface ChromiumProgram {
  path: string;
  /** Whether the program can't open windows. */
  headlessOnly: boolean;
  args: string[];
  env: Record<string, string>;
}

/** The folder of the npm package, two levels above the folder of its entry file. */
const packageFolder = () => {
  const entry = fileURLToPath(import.meta.resolve('@sparticuz/chromium'));
  return dirname(dirname(dirname(entry)));
};

async function unpack(packed: string, target: string): Promise<void> {
  await pipeline(
    createReadStream(packed),
    createBrotliDecompress(),
    createWriteStream(target, { mode: 0o755 }),
  );
}

/** Unpacks into a temporary folder and then renames it, because several tests may start at the same time. */
async function unpackAll(from: string, folder: string): Promise<void> {
  mkdirSync(dirname(folder), { recursive: true });
  const fresh = mkdtempSync(`${folder}-`);
  await unpack(join(from, 'chromium.br'), join(fresh, 'chromium'));
  for (const name of ['swiftshader', 'fonts', 'al2023']) {
    const tar = join(fresh, `${name}.tar`);
    await unpack(join(from, `${name}.tar.br`), tar);
    const into = name === 'swiftshader' ? fresh : join(fresh, name);
    mkdirSync(into, { recursive: true });
    const { status, stderr } = spawnSync('tar', ['-xf', tar, '-C', into], { encoding: 'utf8' });
    if (status !== 0) throw new Error(`Unpacking Chromium failed: ${stderr}`);
    rmSync(tar);
  }
  // The package's own font configuration refers to the folders of another system.
  const fonts = `<fontconfig><dir>${folder}/fonts/fonts</dir><cachedir>${folder}/fonts/cache</cachedir></fontconfig>`;
  writeFileSync(join(fresh, 'fonts', 'fonts.conf'), fonts);
  try {
    renameSync(fresh, folder);
  } catch (error) {
    rmSync(fresh, { recursive: true, force: true });
    if (!existsSync(folder)) throw error;
  }
}

export async function unpackBundledChromium(): Promise<ChromiumProgram> {
  const source = packageFolder();
  const { version } = JSON.parse(readFileSync(join(source, 'package.json'), 'utf8')) as { version: string };
  const folder = resolve(source, '..', '..', '.cache', `desktop-standin-chromium-${version}`);
  if (!existsSync(folder)) await unpackAll(join(source, 'bin'), folder);

  const path = join(folder, 'chromium');
  const env: Record<string, string> = {};
  // Prefer the system's own libraries. Use the bundled ones only if some are missing.
  const { stdout } = spawnSync('ldd', [path], { encoding: 'utf8' });
  if (!stdout || stdout.includes('not found')) {
    const before = process.env.LD_LIBRARY_PATH;
    env.LD_LIBRARY_PATH = [join(folder, 'al2023', 'lib'), ...(before ? [before] : [])].join(':');
  }
  if (!existsSync('/etc/fonts')) env.FONTCONFIG_PATH = join(folder, 'fonts');
  // Without a graphics card, GPU compositing is emulated. It would delay every test step and the closing of pages.
  return {
    path,
    headlessOnly: true,
    args: ['--use-gl=angle', '--use-angle=swiftshader', '--disable-gpu-compositing'],
    env,
  };
}
