import type { AuditEntry } from '@shared/bolm-bridge';
import { hasText, translate } from '@/lib/texts/translate';
import { isKnownOsDevice, osDeviceKey } from '@/ui/os-device';

const MAX_ENTRIES = 100;

/** Adds an entry to the top of the log. It replaces an older version of itself, for example from before it finished. */
export const withEntry = (list: readonly AuditEntry[], entry: AuditEntry): AuditEntry[] =>
  [entry, ...list.filter(({ id }) => id !== entry.id)].slice(0, MAX_ENTRIES);

export function toolLabel(tool: string): string {
  const key = `mac.tool.${tool}`;
  return hasText(key) ? translate(key) : tool;
}

const TELLING = ['command', 'path', 'app', 'label', 'text', 'keys', 'title', 'name', 'query'];

/** Returns a short summary of an action's arguments, which may be empty. */
export function auditArgSummary({ args = {} }: Partial<Pick<AuditEntry, 'args'>>): string {
  if (typeof args.text_length === 'number') return translate('mac.typedChars', { n: args.text_length });
  const argument = TELLING.map((field) => args[field]).find((value) => value != null && value !== '');
  if (argument !== undefined)
    return Array.isArray(argument) ? argument.map(asText).join(' + ') : withLength(asText(argument));
  return args.x != null && args.y != null ? `${asText(args.x)}, ${asText(args.y)}` : '';
}

/** Agents can send any JSON. Converting an object with an own `toString` to a string would throw. */
const asText = (value: unknown): string => (typeof value === 'string' ? value : JSON.stringify(value));

/** Translates the note about a shortened text's length, which the log always stores in German. */
const withLength = (text: string): string =>
  text.replace(/(?<=… \()(\d+) Zeichen(?=\)$)/, (_, n) => translate('mac.typedChars', { n }));

export function auditMethod({ approvalMethod, decidedOn }: AuditEntry): string {
  if (approvalMethod === 'user' && isKnownOsDevice(decidedOn))
    return translate('mac.audit.userOn', { device: translate(osDeviceKey(decidedOn)) });
  return translate(`mac.audit.${approvalMethod}`);
}
