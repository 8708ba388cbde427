import { app } from 'electron';
import { playFixedRun } from './fixed-run';
import { watchTrigger } from './trigger';

/** Plays what agents can show, on the real stage. Not in packaged builds: its scenes run scripts in the main page. */
export async function runScreenUiDemo(): Promise<void> {
  if (app.isPackaged) return;
  const file = process.env.ZAVI_BOLM_DEMO_TRIGGER;
  await (file ? watchTrigger(file) : playFixedRun());
}
