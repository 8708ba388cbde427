import type { BothLanguages as Text } from '@shared/both-languages';

export type TalkPlatform = 'darwin' | 'win32';

interface TalkKey {
  id: string;
  /** The system's code of the key. */
  code: number;
  /** The kind of key, as the key watcher of macOS distinguishes them. */
  kind: 'option' | 'command' | 'fn' | 'key';
  label: Text;
  /** The name of the key within a sentence. */
  short: Text;
  note?: Text;
}

interface StopKey {
  id: string;
  code: number;
  /** The modifiers in the format of the key watcher of macOS. */
  mods: string;
  accelerator: string;
  label: Text;
}

const both = (text: string): Text => [text, text];

/** The keys that the person can choose from. The first of each list is the default. */
export const TALK_KEYS: Record<TalkPlatform, readonly [TalkKey, ...TalkKey[]]> = {
  darwin: [
    {
      id: 'right-option',
      code: 61,
      kind: 'option',
      label: ['Rechte ⌥ (Wahltaste)', 'Right ⌥ (Option)'],
      short: both('⌥'),
    },
    {
      id: 'right-command',
      code: 54,
      kind: 'command',
      label: ['Rechte ⌘ (Befehlstaste)', 'Right ⌘ (Command)'],
      short: both('⌘'),
    },
    {
      id: 'fn',
      code: 63,
      kind: 'fn',
      label: both('Fn / 🌐'),
      short: both('Fn'),
      note: [
        'macOS nutzt die Taste womöglich fürs Diktat – in den Systemeinstellungen unter Tastatur auf „Nichts tun“ stellen.',
        'macOS may use this key for dictation – set it to “Do Nothing” under Keyboard in System Settings.',
      ],
    },
    { id: 'f13', code: 105, kind: 'key', label: both('F13'), short: both('F13') },
  ],
  win32: [
    {
      id: 'right-ctrl',
      code: 0xa3,
      kind: 'key',
      label: ['Rechte Strg', 'Right Ctrl'],
      short: ['Strg', 'Ctrl'],
    },
    {
      id: 'right-alt',
      code: 0xa5,
      kind: 'key',
      label: ['Rechte Alt (Alt Gr)', 'Right Alt (Alt Gr)'],
      short: both('Alt Gr'),
      note: [
        'Alt Gr bleibt für Sonderzeichen nutzbar, solange man nicht hält.',
        'Alt Gr still types special characters as long as you don’t hold it.',
      ],
    },
    { id: 'f13', code: 0x7c, kind: 'key', label: both('F13'), short: both('F13') },
  ],
};

/** Shortcuts that stop all agents while one operates the computer. The first of each list is the default. */
export const STOP_KEYS: Record<TalkPlatform, readonly [StopKey, ...StopKey[]]> = {
  darwin: [
    {
      id: 'opt-cmd-period',
      code: 47,
      mods: 'opt+cmd',
      accelerator: 'Alt+Command+.',
      label: both('⌥⌘.'),
    },
    {
      id: 'ctrl-opt-cmd-period',
      code: 47,
      mods: 'ctrl+opt+cmd',
      accelerator: 'Control+Alt+Command+.',
      label: both('⌃⌥⌘.'),
    },
  ],
  win32: [
    {
      id: 'ctrl-alt-period',
      code: 0xbe,
      mods: 'ctrl+alt',
      accelerator: 'Control+Alt+.',
      label: ['Strg+Alt+.', 'Ctrl+Alt+.'],
    },
    {
      id: 'ctrl-shift-period',
      code: 0xbe,
      mods: 'ctrl+shift',
      accelerator: 'Control+Shift+.',
      label: ['Strg+Umschalt+.', 'Ctrl+Shift+.'],
    },
  ],
};

export const talkPlatform = (platform: string): TalkPlatform => (platform === 'win32' ? 'win32' : 'darwin');

export function talkKey(id: unknown, platform: TalkPlatform): TalkKey {
  const keys = TALK_KEYS[platform];
  return keys.find((key) => key.id === id) ?? keys[0];
}

/** Returns null if the person has switched off the shortcut. */
export function stopKey(id: unknown, platform: TalkPlatform): StopKey | null {
  if (id === 'off') return null;
  const keys = STOP_KEYS[platform];
  return keys.find((key) => key.id === id) ?? keys[0];
}
