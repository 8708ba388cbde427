/*
 * Checks the tray's rows and status line for given agents, and the dates of the seasonal icon. The
 * agents go through trayAgents first, whose result trayModel turns into rows.
 */
import type { IslandAgent } from '@shared/bolm-bridge';
import { expect, it } from 'vitest';
import { iconMotif } from './icon-motif';
import { trayAgents, trayModel, trayStatusLine } from './tray-model';

const agent = (name: string, mood: IslandAgent['mood'], line: string | null = null): IslandAgent => ({
  id: name,
  name,
  mood,
  line,
  channelId: null,
  orgId: null,
  startedAt: null,
  threadRootId: null,
});

it('counts all agents and lists the six most important ones', () => {
  const agents = trayAgents([
    agent('Zoe', 'done'),
    agent('Eva', 'done'),
    agent('Tom', 'thinking', '  '),
    agent('Mia', 'working', ' Schreibt '),
    agent('Ben', 'working'),
    agent('Ida', 'error'),
    agent('Lea', 'waiting'),
    agent('Ärne', 'waiting'),
  ]);
  const rows = trayModel(agents, { lang: 'de', update: '2.1.0' });
  // Tom, who is thinking, counts as working, and the two finished agents appear nowhere. Waiting
  // comes before errors, then work, by name within a group; Ärne precedes Lea, unlike in plain
  // character order. The blank line of Tom gives way to the text for his mood, and Mia's is
  // trimmed.
  expect(
    rows.map((row) =>
      row.kind === 'sep' ? '—' : row.kind === 'agent' ? `${row.label}: ${row.sub}` : row.label,
    ),
  ).toEqual([
    '3 arbeiten, 2 warten, 1 Fehler',
    'Ärne: Wartet auf dich',
    'Lea: Wartet auf dich',
    'Ida: Fehler',
    'Ben: Arbeitet',
    'Mia: Schreibt',
    'Tom: Denkt nach',
    '—',
    'Zavi Bolm öffnen',
    'Einstellungen …',
    '—',
    'Update 2.1.0 installieren',
    '—',
    'Zavi Bolm beenden',
  ]);
});

it('uses singular and plural in both languages', () => {
  // Makes n agents of each mood; the cast only satisfies the type.
  const all = (n: number) =>
    ['working', 'waiting', 'error'].flatMap((mood) => Array(n).fill(agent('a', mood as 'error')));
  expect([1, 2].flatMap((n) => [trayStatusLine(all(n), 'de'), trayStatusLine(all(n), 'en')])).toEqual([
    '1 arbeitet, 1 wartet, 1 Fehler',
    '1 working, 1 waiting, 1 error',
    '2 arbeiten, 2 warten, 2 Fehler',
    '2 working, 2 waiting, 2 errors',
  ]);
  expect(trayStatusLine([agent('a', 'done')], 'en')).toBe('All agents are resting');
});

it('has the Halloween icon only on the days around Halloween', () => {
  // Months count from 0, so 9 is October. The compared numbers are 1023, 1024, 1101 and 1102, with
  // 1024 to 1101 as Halloween; the hour plays no part.
  const days = [
    new Date(2026, 9, 23),
    new Date(2026, 9, 24),
    new Date(2026, 10, 1, 23),
    new Date(2026, 10, 2),
  ];
  expect(days.map(iconMotif)).toEqual(['standard', 'halloween', 'halloween', 'standard']);
});
