import { readStored, writeStored } from '@/lib/page-storage';

const PREFS_KEY = 'bolm.notifyPrefs';
const SOUND_KEY = 'bolm.notifySound';
const QUIET_HOURS = /^(\d{1,2})-(\d{1,2})$/;

export interface NotifyPrefs {
  /** Questions and requests for approval from agents. Quiet hours don't apply to them. */
  questions: boolean;
  agents: boolean;
  humans: boolean;
  /** Whether to notify the person even while the window is focused. */
  foreground: boolean;
  badge: boolean;
  quiet: boolean;
  /** In local time: `22-7` is from 22:00 to 7:00. */
  quietHours: string;
  /** Whether Saturday and Sunday are quiet all day. */
  weekend: boolean;
}

type NotifyCategory = 'questions' | 'agents' | 'humans';
export type NotifySound = 'soft' | 'system' | 'off';

const DEFAULTS: NotifyPrefs = {
  questions: true,
  agents: true,
  humans: true,
  foreground: true,
  badge: true,
  quiet: false,
  quietHours: '22-7',
  weekend: false,
};

export function parseNotifyPrefs(text: string | null): NotifyPrefs {
  let stored: Record<string, unknown> | null = null;
  try {
    stored = JSON.parse(text ?? '');
  } catch {
    // Unreadable preferences count as missing.
  }
  const prefs = { ...DEFAULTS };
  for (const field of Object.keys(DEFAULTS) as (keyof NotifyPrefs)[]) {
    const value = stored?.[field];
    if (field === 'quietHours') {
      if (typeof value === 'string' && QUIET_HOURS.test(value)) prefs.quietHours = value;
    } else if (typeof value === 'boolean') prefs[field] = value;
  }
  return prefs;
}

export const getNotifyPrefs = (): NotifyPrefs => parseNotifyPrefs(readStored(PREFS_KEY));
export const saveNotifyPrefs = (prefs: NotifyPrefs): void => writeStored(PREFS_KEY, JSON.stringify(prefs));

export function getNotifySound(): NotifySound {
  const stored = readStored(SOUND_KEY);
  return stored === 'system' || stored === 'off' ? stored : 'soft';
}

export const setNotifySound = (choice: NotifySound): void =>
  writeStored(SOUND_KEY, choice === 'soft' ? null : choice);

/** The soft sound is our own file, which only macOS plays with a notification. */
export function notifySoundFor(
  choice: NotifySound,
  { focused, mac }: { focused: boolean; mac: boolean },
): { silent: boolean; sound?: 'pling' } {
  if (choice !== 'soft') return { silent: choice === 'off' };
  return focused || !mac ? { silent: true } : { silent: false, sound: 'pling' };
}

export function parseQuietHours(text: string): { from: number; to: number } {
  const [, from = 22, to = 7] = QUIET_HOURS.exec(text) ?? [];
  return { from: Number(from) % 24, to: Number(to) % 24 };
}

export function inQuietHours(prefs: NotifyPrefs, time: Date): boolean {
  if (!prefs.quiet) return false;
  if (prefs.weekend && [0, 6].includes(time.getDay())) return true;
  const { from, to } = parseQuietHours(prefs.quietHours);
  const hour = time.getHours();
  return from <= to ? from <= hour && hour < to : hour >= from || hour < to;
}

export const notifyCategory = (reason: string, authorIsAgent: boolean): NotifyCategory => {
  if (reason === 'decision') return 'questions';
  return authorIsAgent ? 'agents' : 'humans';
};

export function notifyAllowed(
  prefs: NotifyPrefs,
  { kind, focused, now }: { kind: NotifyCategory; focused: boolean; now: Date },
): boolean {
  if (!prefs[kind] || (focused && !prefs.foreground)) return false;
  return kind === 'questions' || !inQuietHours(prefs, now);
}
