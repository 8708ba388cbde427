import { setTimeout as wait } from 'node:timers/promises';
import { ownPids } from '../own-pids';
import { missing, Refusal } from '../refusal';
import { numberOf, textOf } from '../values';
import { screenSnapshot, system } from './system';

/** How long an app may take to come to the front. Some never do. */
const LONGEST_WAIT_MS = 3000;
const PAUSE_MS = 100;

export async function launchApp(app: unknown): Promise<void> {
  const name = textOf(app);
  if (!name) throw missing('app');
  await system.launch(name);
  // The agent's next input would be refused while this application is still in front.
  const end = performance.now() + LONGEST_WAIT_MS;
  while ((await isOwnInFront()) && performance.now() < end) await wait(PAUSE_MS);
}

const isOwnInFront = (): Promise<boolean> =>
  screenSnapshot().then(
    ({ front }) => front !== null && ownPids().has(front.pid),
    () => false,
  );

/** Brings the app with this process id to the front, not only one of its windows. */
export async function focusWindow(id: unknown): Promise<void> {
  const pid = numberOf(id);
  if (!Number.isSafeInteger(pid) || pid <= 0)
    throw new Refusal(
      'id: Prozess-ID aus os_window_list erwartet',
      'id: a process id is expected',
      'id: Prozess-ID erwartet',
    );
  await system.focus(pid);
}
