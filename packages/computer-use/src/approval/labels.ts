/*
 * Holds the German and English words for approval cards. describe.ts picks one block by language
 * and sets its words before the details of a request, adding the colons itself. The platform is
 * looked at once, when the module loads, to name the paste shortcut.
 */
import { IS_WIN } from '../platform';

/**
 * Also sets the number style: sizeText writes 1,572,864 bytes as `1,5 MB` for `de` and as `1.5 MB`
 * for `en`.
 */
export type ApprovalLang = 'de' | 'en';

/**
 * Both blocks need the same keys. `files` and `start` repeat `paste`, `click` and `typing`,
 * because describe.ts reads these names from the nested object instead of the outer one.
 */
export const labels = {
  de: {
    text: 'Text',
    app: 'App',
    keys: 'Tasten',
    copied: 'Einfügen',
    file: 'Datei',
    folder: 'Ordner',
    command: 'Befehl',
    cwd: 'in',
    content: 'Inhalt',
    realPath: 'Echtes Ziel',
    paste: `Einfügen (${IS_WIN ? 'Strg+V' : '⌘V'}) ins Terminal`,
    click: 'Klick ins Terminal, der das einfügen kann',
    typing: 'Tippen ins Terminal',
    files: {
      paste: `Einfügen (${IS_WIN ? 'Strg+V' : '⌘V'}) in den Dateimanager`,
      click: 'Klick im Dateimanager, der das einfügen kann',
      typing: 'Tippen in den Dateimanager',
    },
    start: {
      paste: 'Einfügen (Strg+V) ins Startmenü',
      click: 'Klick im Startmenü, der das einfügen kann',
      typing: 'Tippen ins Startmenü',
    },
    size: 'Größe',
    leaves: 'Geht in die Werkstatt des Agents (verlässt diesen Rechner)',
    // For example, cut(160, 900) gives `[gekürzt: 160 von 900 Zeichen]`.
    cut: (shown: number, total: number) => `[gekürzt: ${shown} von ${total} Zeichen]`,
  },
  en: {
    text: 'Text',
    app: 'App',
    keys: 'Keys',
    copied: 'Paste',
    file: 'File',
    folder: 'Folder',
    command: 'Command',
    cwd: 'in',
    content: 'Content',
    realPath: 'Real target',
    paste: `Paste (${IS_WIN ? 'Ctrl+V' : '⌘V'}) into terminal`,
    click: 'Click into terminal, which may paste this',
    typing: 'Typing into terminal',
    files: {
      paste: `Paste (${IS_WIN ? 'Ctrl+V' : '⌘V'}) into file manager`,
      click: 'Click in file manager, which may paste this',
      typing: 'Typing into file manager',
    },
    start: {
      paste: 'Paste (Ctrl+V) into Start menu',
      click: 'Click in Start menu, which may paste this',
      typing: 'Typing into Start menu',
    },
    size: 'Size',
    leaves: "Goes to the agent's workshop (leaves this computer)",
    cut: (shown: number, total: number) => `[truncated: ${shown} of ${total} characters]`,
  },
};
