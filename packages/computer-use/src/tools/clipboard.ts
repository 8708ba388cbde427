import { clipboard } from 'electron';

export const readClipboard = (): Promise<string> => clipboard.readText();

export async function writeClipboard(text: unknown): Promise<void> {
  if (typeof text !== 'string') throw new Error('text fehlt');
  await clipboard.writeText(text);
}
