/*
 * Plays fixed push-to-talk states through `islandTalk`, one every four seconds, and finally passes
 * null so that the island returns to whatever else is due.
 */
import { setTimeout as wait } from 'node:timers/promises';
import type { IslandTalk } from '@shared/ipc/kinds/island';
import { islandTalk, prepareIsland } from '../island';

const SCENE_MS = 4000;

const silent: IslandTalk = {
  phase: 'listen',
  agentId: null,
  name: null,
  auto: true,
  sent: false,
  speaking: false,
  level: 0.4,
  text: null,
  actions: [],
};
const said = 'Wann kommt die Lieferung?';

const SCENES: IslandTalk[] = [
  silent,
  { ...silent, text: said },
  { ...silent, phase: 'think', text: said },
  { ...silent, phase: 'answer', name: 'Zavi', sent: true, speaking: true, text: 'Am Donnerstag gegen zehn.' },
  {
    ...silent,
    phase: 'error',
    text: 'Das habe ich nicht verstanden.',
    actions: [{ id: 'retry', label: 'Erneut' }],
  },
];

/** Shows push-to-talk from the first word to a failure, without a microphone. */
export async function runIslandDemo(): Promise<void> {
  prepareIsland();
  for (const scene of SCENES) {
    // If the page is still loading, this scene isn't drawn yet; once ready, the window redraws
    // with whichever scene is then current.
    islandTalk(scene);
    await wait(SCENE_MS);
  }
  islandTalk(null);
}
