import { startApp } from '../e2e/app';
import { signIn } from '../e2e/person';
import { buildIfNeeded } from '../scripts/build-if-needed';
import { measureLoad } from './page-load';

const SECONDS = 10;
/** The wait until all work after the start, or after the agent's last step, is done. */
const SETTLED_MS = 15_000;

/** Measures how much the small windows work while nothing changes: without an agent, and while one is thinking. */
export default async function benchSmallWindows(): Promise<void> {
  buildIfNeeded();
  const app = await startApp({ env: { ZAVI_BOLM_OS_PLATFORM: 'win32' } });
  const measure = async (when: string) => {
    await new Promise((done) => setTimeout(done, SETTLED_MS));
    const windows = (await app.control.windows()).filter(({ url }) => !url.endsWith('index.html'));
    console.info(`Small windows, ${when}, each second: ${windows.length === 0 ? 'none is open' : ''}`);
    for (const { id, url, visible } of windows) {
      const { frames, work } = await measureLoad(await app.page(id), SECONDS);
      const name = url.split('/').at(-1);
      console.info(
        `  ${name} (${visible ? 'shown' : 'hidden'}): ${frames.toFixed(1)} frames and ${work.toFixed(1)} ms of work`,
      );
    }
  };
  try {
    await signIn(app);
    const page = await app.page();
    await page.locator('.sidebar').waitFor();
    await page.evaluate(() => window.bolmBridge?.device?.setEnabled(true));
    await measure('nobody at work');
    const agent = { ...app.service.state.agents.get('a_nora')!, os_access: 'control' as const };
    await app.service.devices.call({ agent, userId: 'u_mira', tool: 'os_system_info', runId: 'run' });
    await measure('one agent thinking');
  } finally {
    await app.close();
  }
}
