import type { LongApproval } from '@shared/bolm-bridge';
import type { ToolArguments } from '../requests';
import { type ApprovalLang, labels } from './labels';
import { asText, preview, visible, visibleLines } from './visible';

/** The service takes 800 characters; ten stay free. */
const CARD_MAX_CHARS = 790;
const CARD_MAX_LINES = 12;
const MAX_OTHER_ARGUMENTS = 6;

/** What was found out about a request beyond its arguments. */
export interface ApprovalExtra {
  /** Where a path really leads, when that is elsewhere. */
  realPath?: string;
  /** The terminal that would get the typed text. */
  terminal?: string;
  /**
   * The terminal that would get the clipboard's text, by keys or by a click. What no agent has put there (`private`)
   * may be anything, a password too: it doesn't leave this computer to be asked about.
   */
  paste?: { app: string; text: string; private?: boolean };
  /** What gets the text is no terminal but the file manager, which may run it too. */
  files?: boolean;
  size?: number;
  /** Where a text changes that may run later: from there on a card shows as much as it takes. */
  changedFrom?: number;
}

interface ApprovalText {
  text: string;
  /** Shows everything that must be seen, and fits on a card. */
  complete: boolean;
}

interface Named {
  label: string;
  value: unknown;
}

interface Content {
  /** Written out always. What may have many lines keeps its value. */
  essentials: (string | Named)[];
  /** Shortened on a card. */
  preview?: Named & { most: number; from?: number };
}

/** Exactly what will be done, for the person who decides on it; with `limit` as much as a card in the chat takes. */
export function describeApproval(
  tool: string,
  args: ToolArguments,
  lang: ApprovalLang,
  extra: ApprovalExtra = {},
  limit = true,
): ApprovalText {
  const { essentials: parts, preview: content } = contentOf(tool, args, lang, extra);
  const essentials = parts.map(written);
  if (!limit) {
    const whole = content && written(content);
    return { text: [...essentials, whole].filter(Boolean).join('\n'), complete: true };
  }
  const hidden = tool in KNOWN ? 0 : essentials.length - MAX_OTHER_ARGUMENTS;
  const head = (hidden > 0 ? essentials.slice(0, MAX_OTHER_ARGUMENTS) : essentials).join('\n');
  let text = head;
  const room = CARD_MAX_CHARS - head.length - (content?.label.length ?? 0) - 60;
  const hasRoom = room >= 20 && linesOf(head) < CARD_MAX_LINES;
  if (content && hasRoom) {
    const { label, value, most, from } = content;
    const line = `${label}: ${preview(value, Math.min(most, room), lang, from)}`;
    text = head ? `${head}\n${line}` : line;
  }
  return { text, complete: hidden <= 0 && fits(head) && fits(text) && (!content || hasRoom) };
}

/** The same in full, for a place where many lines can be read. */
export function describeLong(
  tool: string,
  args: ToolArguments,
  lang: ApprovalLang,
  extra: ApprovalExtra,
): Pick<LongApproval, 'facts' | 'label' | 'lines' | 'count'> {
  const { essentials, preview } = contentOf(tool, args, lang, extra);
  const long = preview ?? essentials.find((part) => typeof part === 'object');
  const facts = essentials.filter((part) => part !== long).map(written);
  if (!long) return { facts, label: '', lines: [], count: 0 };
  const text = asText(long.value);
  // Behind the end of a file's last line there is no other; in a terminal it runs that line.
  const shown = preview ? text.replace(/\n$/, '') : text;
  return { facts, label: long.label, lines: visibleLines(shown), count: linesOf(shown) };
}

const linesOf = (text: string): number => text.split('\n').length;
const fits = (text: string): boolean => text.length <= CARD_MAX_CHARS && linesOf(text) <= CARD_MAX_LINES;

type Describe = (args: ToolArguments, extra: ApprovalExtra, lang: ApprovalLang) => Content;

const show = (value: unknown): string => visible(asText(value));
function written(part: string | Named): string {
  if (typeof part === 'string') return part;
  const { label, value } = part;
  return `${label && `${label}: `}${show(value)}`;
}

const typing: Describe = ({ text }, { terminal, files }, lang) => {
  const label = labels[lang];
  return terminal
    ? { essentials: [`${(files ? label.files : label).typing} (${terminal}):`, { label: '', value: text }] }
    : { essentials: [], preview: { label: label.text, value: text, most: 160 } };
};

const file = ({ path }: ToolArguments, { realPath }: ApprovalExtra, lang: ApprovalLang) => ({
  essentials: [`${labels[lang].file}: ${show(path)}`, ...realTarget(realPath, lang)],
});

function pasted(
  { paste, files }: ApprovalExtra,
  how: 'paste' | 'click',
  lang: ApprovalLang,
): Content['essentials'] {
  const label = labels[lang];
  const where = (files ? label.files : label)[how];
  return paste ? [`${where} (${paste.app}):`, { label: label.command, value: paste.text }] : [];
}

const realTarget = (realPath: string | undefined, lang: ApprovalLang): string[] =>
  realPath ? [`${labels[lang].realPath}: ${visible(realPath)}`] : [];

const KNOWN: Record<string, Describe> = {
  os_type: typing,
  os_keyboard_type: typing,
  os_clipboard_write: ({ text }, _extra, lang) => ({
    essentials: [],
    preview: { label: labels[lang].text, value: text, most: 80 },
  }),
  os_keyboard_press({ keys }, extra, lang) {
    const combination = Array.isArray(keys) ? keys.map(show).join(' + ') : show(keys);
    return { essentials: [`${labels[lang].keys}: ${combination}`, ...pasted(extra, 'paste', lang)] };
  },
  os_write_file(args, extra, lang) {
    const { changedFrom: from } = extra;
    const most = from === undefined ? 200 : Infinity;
    return {
      ...file(args, extra, lang),
      preview: { label: labels[lang].content, value: args.content, most, from },
    };
  },
  os_delete_file: file,
  os_read_file: file,
  os_upload_file(args, extra, lang) {
    const { essentials } = file(args, extra, lang);
    if (typeof extra.size === 'number')
      essentials.push(`${labels[lang].size}: ${sizeText(extra.size, lang)}`);
    return { essentials: [...essentials, labels[lang].leaves] };
  },
  os_list_files: ({ path }, { realPath }, lang) => ({
    essentials: [`${labels[lang].folder}: ${show(path)}`, ...realTarget(realPath, lang)],
  }),
  os_run_command: ({ command, cwd }, { realPath }, lang) => ({
    essentials: [
      { label: labels[lang].command, value: command },
      ...(cwd ? [`${labels[lang].cwd}: ${show(cwd)}`] : []),
      ...realTarget(realPath, lang),
    ],
  }),
};

const contentOf = (tool: string, args: ToolArguments, lang: ApprovalLang, extra: ApprovalExtra): Content =>
  KNOWN[tool]?.(args, extra, lang) ?? {
    essentials: [
      ...pasted(extra, 'click', lang),
      ...Object.entries(args)
        .filter(([name]) => name !== 'activity_title')
        .map(([name, value]) => `${visible(name)}: ${show(value)}`),
    ],
  };

function sizeText(bytes: number, lang: ApprovalLang): string {
  if (bytes < 1024) return `${bytes} B`;
  if (bytes < 1024 * 1024) return `${Math.round(bytes / 1024)} KB`;
  const size = String(Math.round((bytes / 1024 / 1024) * 10) / 10);
  return `${lang === 'de' ? size.replace('.', ',') : size} MB`;
}
