import { numberOf, textOf } from '../values';
import { system } from './system';

export async function launchApp(app: unknown): Promise<void> {
  const name = textOf(app);
  if (!name) throw new Error('app fehlt');
  await system.launch(name);
}

/** The whole app comes to the front, not one of its windows. */
export async function focusWindow(id: unknown): Promise<void> {
  const pid = numberOf(id);
  if (!Number.isSafeInteger(pid) || pid <= 0) throw new Error('id: Prozess-ID aus os_window_list erwartet');
  await system.focus(pid);
}
