/** The content of the tray's menu as plain data. */
import type { IslandAgent } from '@shared/bolm-bridge';

type TrayMood = IslandAgent['mood'];
/**
 * The labels don't show channelId and orgId. They travel with the row so that a click on it can
 * open the agent's channel.
 */
export type TrayAgent = Pick<IslandAgent, 'id' | 'name' | 'mood' | 'line' | 'channelId' | 'orgId'>;

// Agents that wait for the person come first, those that have just finished last.
const RANK: Record<TrayMood, number> = { waiting: 0, error: 1, working: 2, thinking: 3, done: 4 };
/**
 * The cut comes after sorting, so with eight agents the two ranked lowest lose their row, while
 * the status line is still computed from all eight.
 */
const MAX_ROWS = 6;

/** Keeps only what the menu shows, so that other changes of the agents don't rebuild it. */
export const trayAgents = (agents: readonly IslandAgent[]): TrayAgent[] =>
  agents.map(({ id, name, mood, line, channelId, orgId }) => ({
    id,
    name: name.slice(0, 60),
    mood,
    line: line?.slice(0, 80) ?? null,
    channelId,
    orgId,
  }));

type Lang = 'de' | 'en';

const texts = {
  de: {
    working: (n: number) => (n === 1 ? '1 arbeitet' : `${n} arbeiten`),
    waiting: (n: number) => (n === 1 ? '1 wartet' : `${n} warten`),
    error: (n: number) => `${n} Fehler`,
    quiet: 'Alle Agents ruhen',
    mood: {
      thinking: 'Denkt nach',
      working: 'Arbeitet',
      waiting: 'Wartet auf dich',
      done: 'Fertig',
      error: 'Fehler',
    },
    open: 'Zavi Bolm öffnen',
    settings: 'Einstellungen …',
    quit: 'Zavi Bolm beenden',
    install: (version: string) => `Update ${version} installieren`,
  },
  en: {
    working: (n: number) => `${n} working`,
    waiting: (n: number) => `${n} waiting`,
    error: (n: number) => (n === 1 ? '1 error' : `${n} errors`),
    quiet: 'All agents are resting',
    mood: {
      thinking: 'Thinking',
      working: 'Working',
      waiting: 'Waiting for you',
      done: 'Done',
      error: 'Error',
    },
    open: 'Open Zavi Bolm',
    settings: 'Settings …',
    quit: 'Quit Zavi Bolm',
    install: (version: string) => `Install update ${version}`,
  },
};

/**
 * Thinking counts as working here, and done isn't counted at all. In English, two thinking agents,
 * one waiting and one done give "2 working, 1 waiting".
 */
export function trayStatusLine(agents: readonly TrayAgent[], lang: Lang): string {
  const text = texts[lang];
  const count = (...moods: TrayMood[]) => agents.filter((agent) => moods.includes(agent.mood)).length;
  const busy = count('working', 'thinking');
  const waiting = count('waiting');
  const failed = count('error');
  // A count of 0 stays the number 0 instead of becoming a text, and the filter below removes it.
  // If all three are 0, the join gives an empty string, which falls back to the quiet text.
  const parts = [busy && text.working(busy), waiting && text.waiting(waiting), failed && text.error(failed)];
  return parts.filter(Boolean).join(', ') || text.quiet;
}

type TrayAction = 'open' | 'settings' | 'install-update' | 'quit';
export type TrayRow =
  | { kind: 'status'; label: string }
  | { kind: 'agent'; label: string; sub: string; agent: TrayAgent; action: 'agent' }
  | { kind: 'sep' }
  | { kind: 'action'; label: string; action: TrayAction };

/**
 * An agent's second text is its trimmed line, or the text for its mood if the line is null or
 * blank. The install row and its separator appear only if update holds a version.
 */
export function trayModel(
  agents: readonly TrayAgent[],
  { lang, update }: { lang: Lang; update?: string | undefined },
): TrayRow[] {
  const text = texts[lang];
  // Sorts a copy, because the caller keeps its list and compares the next one with it. Agents of
  // equal rank are ordered by name under the rules of the menu's language.
  const shown = agents
    .toSorted((a, b) => RANK[a.mood] - RANK[b.mood] || a.name.localeCompare(b.name, lang))
    .slice(0, MAX_ROWS);
  const action = (id: TrayAction, label: string): TrayRow => ({ kind: 'action', label, action: id });
  return [
    { kind: 'status', label: trayStatusLine(agents, lang) },
    ...shown.map(
      (agent): TrayRow => ({
        kind: 'agent',
        label: agent.name,
        sub: agent.line?.trim() || text.mood[agent.mood],
        agent,
        action: 'agent',
      }),
    ),
    { kind: 'sep' },
    action('open', text.open),
    action('settings', text.settings),
    ...(update ? [{ kind: 'sep' } as const, action('install-update', text.install(update))] : []),
    { kind: 'sep' },
    action('quit', text.quit),
  ];
}
