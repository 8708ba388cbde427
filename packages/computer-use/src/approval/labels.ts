import { IS_WIN } from '../platform';
import type { Change } from './change';

export type ApprovalLang = 'de' | 'en';

/** "14", or "14 bis 16". */
const range = ({ first, before }: Change, to: string): string =>
  before > 1 ? `${first} ${to} ${first + before - 1}` : `${first}`;

export const labels = {
  de: {
    text: 'Text',
    keys: 'Tasten',
    file: 'Datei',
    folder: 'Ordner',
    command: 'Befehl',
    cwd: 'in',
    content: 'Inhalt',
    change(change: Change): string {
      if (change.before) return `${change.after ? 'Ersetzt' : 'Entfernt'} Zeile ${range(change, 'bis')}`;
      if (!change.after) return 'Ändert nichts';
      return change.first > 1 ? `Neu nach Zeile ${change.first - 1}` : 'Neu am Anfang';
    },
    realPath: 'Echtes Ziel',
    paste: `Einfügen (${IS_WIN ? 'Strg+V' : '⌘V'}) ins Terminal`,
    click: 'Klick ins Terminal, der das einfügen kann',
    typing: 'Tippen ins Terminal',
    files: {
      paste: `Einfügen (${IS_WIN ? 'Strg+V' : '⌘V'}) in den Dateimanager`,
      click: 'Klick im Dateimanager, der das einfügen kann',
      typing: 'Tippen in den Dateimanager',
    },
    size: 'Größe',
    leaves: 'Geht in die Werkstatt des Agents (verlässt diesen Rechner)',
    cut: (shown: number, total: number) => `[gekürzt: ${shown} von ${total} Zeichen]`,
  },
  en: {
    text: 'Text',
    keys: 'Keys',
    file: 'File',
    folder: 'Folder',
    command: 'Command',
    cwd: 'in',
    content: 'Content',
    change(change: Change): string {
      const lines = change.before > 1 ? 'lines' : 'line';
      if (change.before) return `${change.after ? 'Replaces' : 'Removes'} ${lines} ${range(change, 'to')}`;
      if (!change.after) return 'Changes nothing';
      return change.first > 1 ? `New after line ${change.first - 1}` : 'New at the beginning';
    },
    realPath: 'Real target',
    paste: `Paste (${IS_WIN ? 'Ctrl+V' : '⌘V'}) into terminal`,
    click: 'Click into terminal, which may paste this',
    typing: 'Typing into terminal',
    files: {
      paste: `Paste (${IS_WIN ? 'Ctrl+V' : '⌘V'}) into file manager`,
      click: 'Click in file manager, which may paste this',
      typing: 'Typing into file manager',
    },
    size: 'Size',
    leaves: "Goes to the agent's workshop (leaves this computer)",
    cut: (shown: number, total: number) => `[truncated: ${shown} of ${total} characters]`,
  },
};
