import { setTimeout as wait } from 'node:timers/promises';
import type { CursorAction } from '@shared/ipc/kinds/cursors';
import { cursorsAct, cursorsLeave } from '../cursors';
import { actingAgent } from './acting';

const START_MS = 5000;
const STEP_MS = 1200;
const AGENTS = [
  { id: 'demo-nora', name: 'Nora' },
  { id: 'demo-kai', name: 'Kai' },
];
const ACTIONS: CursorAction[] = ['move', 'click', 'double', 'scroll', 'right', 'type'];

/** Shows the pointers of two agents that move over the screen and take every kind of step. */
export async function runCursorDemo(): Promise<void> {
  // Let the main window open first.
  await wait(START_MS);
  for (const [step, action] of ACTIONS.entries()) {
    for (const [i, agent] of AGENTS.entries()) {
      const at = { x: 240 + 160 * step, y: 260 + 220 * i + 60 * (step % 2) };
      actingAgent.run(agent, () => cursorsAct(action, at));
    }
    await wait(STEP_MS);
  }
  for (const { id } of AGENTS) cursorsLeave(id);
}
