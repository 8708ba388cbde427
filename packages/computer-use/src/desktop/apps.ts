import { missing, Refusal } from '../refusal';
import { numberOf, textOf } from '../values';
import { system } from './system';

export async function launchApp(app: unknown): Promise<void> {
  const name = textOf(app);
  if (!name) throw missing('app');
  await system.launch(name);
}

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
