import type { LongApproval } from '@shared/bolm-bridge';
import type { ToolArguments } from '../requests';
import { type ApprovalLang, labels } from './labels';
import { asText, preview, visible, visibleLines } from './visible';

/** The service accepts 800 characters; ten are kept in reserve. */
const CARD_MAX_CHARS = 790;
const CARD_MAX_LINES = 12;
const MAX_OTHER_ARGUMENTS = 6;

/** Facts about a request that its arguments don't contain. */
export interface ApprovalExtra {
  /** The real target of the path, if it differs from the given path. */
  realPath?: string;
  /** The app in front, which would get the typed text or the keys. */
  app?: string;
  /** The text that the keys would paste into this app, if an agent has copied it. */
  copied?: string;
  /** The terminal that would get the typed text. */
  terminal?: string;
  /**
   * The clipboard text that keys or a click would paste, and the terminal that would get it. `private`: no agent has
   * copied the text, so it may be a password. Then it isn't sent to the service: the person is asked on this computer.
   */
  paste?: { app: string; text: string; private?: boolean };
  /** The text would go to the file manager instead of a terminal, and could run as a command there too. */
  files?: boolean;
  size?: number;
  /** For a file that may run later: the index of the first change. A card shows as much as fits from there on. */
  changedFrom?: number;
}

interface ApprovalText {
  text: string;
  /** The text contains everything essential and fits on a card. */
  complete: boolean;
}

interface Named {
  label: string;
  value: unknown;
}

interface Content {
  /** Always shown in full. Texts that may have many lines are `Named`, so that `describeLong` can number the lines. */
  essentials: (string | Named)[];
  /** May be shortened on a card. */
  preview?: Named & { most: number; from?: number };
}

/** Describes exactly what will be done, for the person who decides. With `limit`, shortened for a card in the chat. */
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

/** Describes a request in full, with numbered lines, for the main window. */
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
  // In a file, a final line break starts no further line. In a terminal it runs the command, so it stays.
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
