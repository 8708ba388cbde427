/** `npm start` runs the application together with a service that has demo data. Ctrl+C ends both. */
import { spawn } from 'node:child_process';
import { mkdirSync, rmSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { AppProcess } from 'desktop-standin/app-process';
import { findChromium } from 'desktop-standin/chromium-program';
import { machine } from 'desktop-standin/settings';
import { startService } from 'service-standin/service';
import { buildIfNeeded } from './build-if-needed';
import { findElectron } from './electron-program';

const root = fileURLToPath(new URL('..', import.meta.url));
const args = process.argv.slice(2);

async function serve() {
  if (process.env.ZAVI_API_URL) return undefined;
  const service = await startService({ port: 8787 }).catch(() => startService({ port: 0 }));
  console.info(`Service with demo data: ${service.url}`);
  return service;
}

async function runElectron(path: string, env: Record<string, string>): Promise<number | null> {
  // Chromium's sandbox doesn't work for root.
  const flags = process.getuid?.() === 0 ? ['--no-sandbox'] : [];
  const child = spawn(path, [...flags, root, ...args], { env: { ...process.env, ...env }, stdio: 'inherit' });
  process.on('SIGTERM', () => child.kill('SIGTERM'));
  return new Promise((done) => child.once('exit', done));
}

/** Switches to headless mode if this machine has no browser that can open a window. */
async function findDisplay(): Promise<void> {
  if (machine.display === 'headless' || !(await findChromium()).headlessOnly) return;
  console.info('No window can open: install Chromium, or name one in CHROMIUM_PATH.');
  machine.display = 'headless';
}

async function runStandin(env: Record<string, string>): Promise<number | null> {
  env.BOLM_STANDIN_DISPLAY = machine.display;
  const app = new AppProcess(
    `${root}/out/main/index.js`,
    args,
    env,
    (text) => void process.stdout.write(text),
  );
  process.on('SIGTERM', () => void app.stop());
  let running = true;
  if (machine.display === 'headless') {
    savePicture(app).catch((error: Error) => {
      // If the application has ended, it has already printed the reason.
      if (running) console.error(`No picture of the window: ${error.message}`);
    });
  }
  const code = await app.ended;
  running = false;
  return code;
}

async function savePicture(app: AppProcess): Promise<void> {
  const file = `${root}/.tmp/window.png`;
  // Deletes the picture of an earlier start, which would be misleading until the new one is saved.
  rmSync(file, { force: true });
  await app.control.reach();
  // The page shows only its frame until the service has responded.
  await new Promise((done) => setTimeout(done, 2000));
  mkdirSync(`${root}/.tmp`, { recursive: true });
  const picture = await app.control.screenshot(file);
  console.info(`Picture of the window: ${picture}\nIt keeps running; Ctrl+C ends it.`);
}

// The application receives the signal too and quits by itself. This process waits for that.
process.on('SIGINT', () => {});
buildIfNeeded();
const service = await serve();
const env: Record<string, string> = { ...service?.env };
const electron = await findElectron();
if ('path' in electron) console.info('Runs on Electron.');
else {
  console.info(`Runs on the desktop stand-in: ${electron.reason}.`);
  await findDisplay();
}
if (service && ('path' in electron || machine.display === 'window')) {
  console.info('Sign in as mira@example.com with bolm-demo-2026.');
}
const code = await ('path' in electron ? runElectron(electron.path, env) : runStandin(env));
await service?.close();
process.exit(code ?? 1);
