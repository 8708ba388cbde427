/*
 * Keeps clipboard contents in memory as a list of items, each of which maps types to contents.
 * Plain text uses the same list, so `readText` also finds text stored through `write`.
 */
import type { Electron } from './face';

type Content = string | Electron.ClipboardBookmark | Blob | Promise<Blob | string>;

export class ClipboardItem {
  readonly types: string[];
  #contents: Record<string, Content>;

  constructor(contents: Record<string, Content>) {
    this.#contents = contents;
    this.types = Object.keys(contents);
  }

  async getType(type: string): Promise<Blob | Electron.ClipboardBookmark> {
    // The content may be a promise, which is awaited only when someone asks for this type.
    const content = await this.#contents[type];
    if (content === undefined) throw new Error(`The type '${type}' was not found`);
    return typeof content === 'string' ? new Blob([content], { type }) : content;
  }
}

/** The clipboard of the application process. Pages use Chromium's, which is separate. */
class Clipboard {
  #items: ClipboardItem[] = [];

  clear(): void {
    this.#items = [];
  }
  async has(type: string): Promise<boolean> {
    return this.#items.some((item) => item.types.includes(type));
  }
  async read(): Promise<ClipboardItem[]> {
    return [...this.#items];
  }
  async write(items: ClipboardItem[]): Promise<void> {
    this.#items = [...items];
  }
  async readText(): Promise<string> {
    const item = this.#items.find(({ types }) => types.includes('text/plain'));
    // The cast relies on `getType` wrapping strings in a Blob. Without a text item, the result is
    // an empty string.
    return item ? ((await item.getType('text/plain')) as Blob).text() : '';
  }
  async writeText(text: string): Promise<void> {
    this.#items = [new ClipboardItem({ 'text/plain': text })];
  }
}

/**
 * `selection` is a second, independent clipboard: writing to one leaves the other unchanged.
 */
export const clipboard = Object.assign(new Clipboard(), { selection: new Clipboard() });
