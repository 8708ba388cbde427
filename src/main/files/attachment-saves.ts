/** Remembers where each attachment was saved, so that it can be shown in its folder later. */
import { readFileSync } from 'node:fs';
import { writeAtomicallySync } from '@shared/application/write-atomically';

const MAX_SAVES = 500;

/** Returns the key of an attachment's saved path. The addresses for viewing and downloading have the same key. */
export const saveKey = (address: string): string =>
  address
    .replace(/([?&])dl=1(&|$)/, (_, lead: string, next: string) => (next ? lead : ''))
    .replace(/[?&]$/, '');

export type AttachmentSaves = {
  find: (address: string) => string | undefined;
  remember: (address: string, path: string) => void;
  forget: () => void;
};

export function openAttachmentSaves(file: string): AttachmentSaves {
  let loaded: Map<string, string> | undefined;
  const saves = () => {
    loaded ??= readSaves(file);
    return loaded;
  };
  const store = (map: Map<string, string>) => {
    loaded = map;
    try {
      writeAtomicallySync(file, JSON.stringify(Object.fromEntries(map)));
    } catch {
      // The attachment itself is saved. Without its stored path, it is downloaded again after a restart.
    }
  };
  return {
    find: (address) => saves().get(saveKey(address)),
    remember(address, path) {
      const map = saves();
      // If another attachment had this path, its file has been replaced.
      for (const [key, taken] of map) if (taken === path) map.delete(key);
      map.delete(saveKey(address));
      map.set(saveKey(address), path);
      while (map.size > MAX_SAVES) map.delete(map.keys().next().value!);
      store(map);
    },
    forget: () => store(new Map()),
  };
}

function readSaves(file: string): Map<string, string> {
  try {
    const stored: unknown = JSON.parse(readFileSync(file, 'utf8'));
    if (!stored || typeof stored !== 'object' || Array.isArray(stored)) return new Map();
    return new Map(
      Object.entries(stored).filter((entry): entry is [string, string] => typeof entry[1] === 'string'),
    );
  } catch {
    return new Map();
  }
}
