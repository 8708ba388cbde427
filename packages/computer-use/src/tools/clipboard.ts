import { clipboard } from 'electron';
import { isClipboardAgents } from '../desktop/clipboard-origin';
import { missing } from '../refusal';

export const readClipboard = (): Promise<string> => clipboard.readText();

let written: string | null = null;

/** Whether an agent has put this there, not the person. */
export const isAgentsText = (text: string): boolean => text === written || isClipboardAgents();

export async function writeClipboard(text: unknown): Promise<void> {
  if (typeof text !== 'string') throw missing('text');
  await clipboard.writeText(text);
  // As others read it: systems cut and change some characters.
  written = await readClipboard();
}
