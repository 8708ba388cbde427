import type { DeviceSettingsView } from '@shared/bolm-bridge';
import { expect } from 'vitest';
import type { RunningApp } from './app';
import { startSignedIn } from './person';

/** Starts the application as if on the given operating system, and lets agents use this computer. */
export async function startDevice(platform: 'darwin' | 'win32' | 'linux' = 'darwin', env = {}) {
  const { app, page } = await startSignedIn({ env: { ZAVI_BOLM_OS_PLATFORM: platform, ...env } });
  await page.evaluate(() => window.bolmBridge?.device?.setEnabled(true));
  const device = (): Promise<DeviceSettingsView> => page.evaluate(() => window.bolmBridge!.device!.get());
  await expect.poll(async () => (await device()).status).toMatch(/online|unsupported/);
  return { app, page, device };
}

/** Calls a tool on a person's computer as an agent does. Resolves with the agent's result. */
export const agentAsks = (
  app: RunningApp,
  agent: string,
  tool: string,
  args: object = {},
  runId?: string,
  userId = 'u_mira',
) =>
  app.service.devices.call({
    agent: { ...app.service.state.agents.get(agent)!, os_access: 'control' },
    userId,
    tool,
    args,
    runId,
  });
