import { clipboard } from 'electron';
import { missing } from '../refusal';

export const readClipboard = (): Promise<string> => clipboard.readText();

let written = '';

/** What an agent has put there last. */
export const agentsText = (): string => written;

export async function writeClipboard(text: unknown): Promise<void> {
  if (typeof text !== 'string') throw missing('text');
  await clipboard.writeText(text);
  // As others read it: systems cut and change some characters.
  written = await readClipboard();
}
