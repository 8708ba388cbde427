/*
 * Checks which wording of a refused request reaches whom. It runs one refused file read through
 * the executor, then reads the resulting log entry through the handler that the settings page
 * would call.
 */
import type { AuditEntry } from '@shared/bolm-bridge';
import { expect, test } from 'vitest';
import { getRecentEntries } from './audit-log';
import { registerDeviceIPC } from './device-settings';
import { executeRequest } from './executor/executor';
import { provideDependencies } from './testing/dependencies';

test("a refusal is German for the agent, and in the person's language without instructions in the log", async () => {
  let english = false;
  const asked: Record<string, (...args: unknown[]) => unknown> = {};
  // Keeps the handlers by channel, so that the test can call one directly.
  const handle = (channel: string, answer: () => unknown) => (asked[channel] = answer);
  provideDependencies({ isEnglish: () => english, host: { handle, sendTo() {} } as never });
  registerDeviceIPC();

  const request = { tool_use_id: 't', tool: 'os_read_file', args: { path: '~/.ssh/config' } };
  const outcome = await executeRequest(request, () => null);
  const error = expect.stringMatching(/^Gesperrt: .*geschützter Ort \(~\/\.ssh\): .* immer tabu/);
  expect(outcome).toMatchObject({ error: { message: error } });
  expect(await getRecentEntries()).toMatchObject([{ error }]);

  const shown = async () => ((await asked['bolm:device-audit']!()) as AuditEntry[])[0]?.error;
  // The pattern ends right after the path, so it fails if the advice meant for the agent is still
  // there.
  expect(await shown()).toMatch(/^Gesperrt: .*geschützter Ort \(~\/\.ssh\): [^:]*config\.$/);
  // The same stored entry is read again, so the language has to be chosen on reading, not on
  // writing.
  english = true;
  expect(await shown()).toMatch(/^Blocked: protected place \(~\/\.ssh\): [^:]*config\.$/);
});
