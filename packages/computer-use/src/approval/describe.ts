import type { LongApproval } from '@shared/bolm-bridge';
import type { Tool } from '../policy/tools';
import type { ToolArguments } from '../requests';
import { numberOf, textOf } from '../values';
import { type ApprovalLang, labels } from './labels';
import { asText, inLine, preview, visible, visibleLines } from './visible';

/** The service accepts 800 characters; ten are kept in reserve. */
const CARD_MAX_CHARS = 790;
const CARD_MAX_LINES = 12;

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
  /** The text would go to the file manager or Start menu instead of a terminal, and could run as a command there too. */
  files?: 'files' | 'start';
  size?: number;
  /** For a file that may run later: the index of the first change. A card for a long text begins there. */
  changedFrom?: number;
}

interface ApprovalText {
  text: string;
  /** The text contains everything essential and fits on a card. */
  complete: boolean;
}

interface Content {
  /** One line each, and always shown in full. */
  facts: string[];
  /** The command or text, which may have many lines. It comes last, so that none of them can pass for a fact. */
  body?: {
    label: string;
    value: unknown;
    /** The length to which a card may shorten the text. If not set, it is always shown in full. */
    most?: number;
    from?: number;
  };
}

/** Describes exactly what will be done, for the person who decides. With `limit`, shortened for a card in the chat. */
export function describeApproval(
  tool: Tool,
  args: ToolArguments,
  lang: ApprovalLang,
  extra: ApprovalExtra = {},
  limit = true,
): ApprovalText {
  const { facts, body } = DESCRIBE[tool](args, extra, lang);
  const head = facts.join('\n');
  if (!body) return { text: head, complete: !limit || fits(head) };
  const { label, value, most, from } = body;
  const withBody = (shown: string) => [...facts, `${label && `${label}: `}${shown}`].join('\n');
  if (!limit || most === undefined) {
    const text = withBody(visible(asText(value)));
    return { text, complete: !limit || fits(text) };
  }
  const room = CARD_MAX_CHARS - head.length - label.length - 60;
  if (room < 20) return { text: head, complete: false };
  return { text: withBody(preview(value, Math.min(most, room), lang, from)), complete: true };
}

/** Describes a request in full, with numbered lines, for the main window. */
export function describeLong(
  tool: Tool,
  args: ToolArguments,
  lang: ApprovalLang,
  extra: ApprovalExtra,
): Pick<LongApproval, 'facts' | 'label' | 'lines' | 'count'> {
  const { facts, body } = DESCRIBE[tool](args, extra, lang);
  if (!body) return { facts, label: '', lines: [], count: 0 };
  const text = asText(body.value);
  // In a file, a final line break starts no further line. In a terminal it runs the command, so it stays.
  const shown = body.most === undefined ? text : text.replace(/\n$/, '');
  return { facts, label: body.label, lines: visibleLines(shown), count: linesOf(shown) };
}

const linesOf = (text: string): number => text.split('\n').length;
const fits = (text: string): boolean => text.length <= CARD_MAX_CHARS && linesOf(text) <= CARD_MAX_LINES;

type Describe = (args: ToolArguments, extra: ApprovalExtra, lang: ApprovalLang) => Content;

const fact = (label: string, value: unknown): string => `${label}: ${inLine(asText(value))}`;

/** Shows only these arguments. Others have no effect, and could mislead the person. */
const only =
  (...names: string[]): Describe =>
  (args, extra, lang) => {
    const facts = names.flatMap((name) => {
      const value = asRead(name, args[name]);
      return value ? [fact(name, value)] : [];
    });
    return pasted('click', facts, extra, lang);
  };

/** Returns an argument as the tools read it, or an empty text if it has no effect. */
function asRead(name: string, value: unknown): string {
  if (name === 'button' && value !== undefined)
    return value === 'right' || value === 'double' ? value : 'left';
  return name === 'app' ? textOf(value) : asText(value);
}

const typing: Describe = ({ text }, { app, terminal, files }, lang) => {
  const label = labels[lang];
  return terminal
    ? {
        facts: [`${(files ? label[files] : label).typing} (${inLine(terminal)}):`],
        body: { label: '', value: text },
      }
    : { facts: inApp(app, lang), body: { label: label.text, value: text, most: 160 } };
};

const inApp = (app: string | undefined, lang: ApprovalLang): string[] =>
  app ? [fact(labels[lang].app, app)] : [];

/** Adds the text that a terminal or file manager would get from the clipboard, if any. */
function pasted(
  how: 'paste' | 'click',
  facts: string[],
  { paste, files }: ApprovalExtra,
  lang: ApprovalLang,
): Content {
  if (!paste) return { facts };
  const label = labels[lang];
  const where = `${(files ? label[files] : label)[how]} (${inLine(paste.app)}):`;
  return { facts: [...facts, where], body: { label: label.command, value: paste.text } };
}

const place = (label: string, path: unknown, { realPath }: ApprovalExtra, lang: ApprovalLang): string[] => [
  fact(label, path),
  ...(realPath ? [fact(labels[lang].realPath, realPath)] : []),
];

const file: Describe = ({ path }, extra, lang) => ({ facts: place(labels[lang].file, path, extra, lang) });

const REGION = ['x', 'y', 'w', 'h'];

const DESCRIBE: Record<Tool, Describe> = {
  os_screenshot({ region }, extra, lang) {
    const part = (region ?? {}) as ToolArguments;
    // If one of the numbers is missing, the tool takes the whole screen.
    const isPart = REGION.every((name) => Number.isFinite(numberOf(part[name])));
    return only(...(isPart ? REGION : []))(part, extra, lang);
  },
  os_window_list: only(),
  os_get_focused_window: only(),
  os_scan_elements: only('app'),
  os_system_info: only(),
  os_mouse_move: only('x', 'y'),
  os_mouse_click: only('x', 'y', 'button'),
  os_click: only('label', 'button', 'app'),
  os_scroll: only('x', 'y', 'deltaX', 'deltaY'),
  os_launch_app: only('app'),
  os_window_focus: only('id'),
  os_clipboard_read: only(),
  os_clipboard_write: ({ text }, _extra, lang) => ({
    facts: [],
    body: { label: labels[lang].text, value: text, most: 80 },
  }),
  os_type: typing,
  os_keyboard_type: typing,
  os_keyboard_press({ keys }, extra, lang) {
    const label = labels[lang];
    const combination = Array.isArray(keys) ? keys.map(asText).join(' + ') : keys;
    const pressed = fact(label.keys, combination);
    if (extra.paste) return pasted('paste', [pressed], extra, lang);
    const facts = [...inApp(extra.app, lang), pressed];
    return extra.copied
      ? { facts, body: { label: label.copied, value: extra.copied, most: 160 } }
      : { facts };
  },
  os_list_files: ({ path }, extra, lang) => ({ facts: place(labels[lang].folder, path, extra, lang) }),
  os_read_file: file,
  os_write_file(args, extra, lang) {
    const { changedFrom: from } = extra;
    const most = from === undefined ? 200 : Infinity;
    return {
      ...file(args, extra, lang),
      body: { label: labels[lang].content, value: args.content, most, from },
    };
  },
  os_delete_file: file,
  os_upload_file(args, extra, lang) {
    const { facts } = file(args, extra, lang);
    if (typeof extra.size === 'number') facts.push(fact(labels[lang].size, sizeText(extra.size, lang)));
    return { facts: [...facts, labels[lang].leaves] };
  },
  os_run_command: ({ command, cwd }, extra, lang) => ({
    facts: place(labels[lang].cwd, cwd || '~', extra, lang),
    body: { label: labels[lang].command, value: command },
  }),
};

function sizeText(bytes: number, lang: ApprovalLang): string {
  if (bytes < 1024) return `${bytes} B`;
  if (bytes < 1024 * 1024) return `${Math.round(bytes / 1024)} KB`;
  const size = String(Math.round((bytes / 1024 / 1024) * 10) / 10);
  return `${lang === 'de' ? size.replace('.', ',') : size} MB`;
}
