import { clipboard } from 'electron';
import { missing } from '../refusal';

export const readClipboard = (): Promise<string> => clipboard.readText();

let written = '';

/** Returns the text that an agent last copied to the clipboard. */
export const textCopiedByAgent = (): string => written;

export async function writeClipboard(text: unknown): Promise<void> {
  if (typeof text !== 'string') throw missing('text');
  await clipboard.writeText(text);
  // Read it back, since systems cut the text or change some characters.
  written = await readClipboard();
}
