import { type ChartData, parseChart } from '../chart/data';
import { type Fields, isRecord, textOrNumber as text } from '../fields';

export interface TileImage {
  id: string;
  thumb: string;
  url: string;
  alt: string;
  attachment_id: string | null;
}

export interface TileInput {
  id: string;
  label: string;
  type: 'text' | 'textarea' | 'number' | 'date' | 'select' | 'checkbox';
  value: string | boolean;
  required: boolean;
  options: { value: string; label: string }[];
}

export interface TileAction {
  id: string;
  label: string;
  style: 'primary' | 'secondary' | 'danger';
  /** The button opens this URL instead of sending the action to the service. */
  url: string | null;
}

export interface Tile {
  module: string | null;
  title: string;
  text: string;
  /** `working`: an action was chosen and isn't finished yet. */
  state: 'open' | 'working' | 'done' | 'declined' | 'expired';
  rev: number;
  /** The outcome, once the tile is closed. */
  result: string;
  images: TileImage[];
  charts: ChartData[];
  inputs: TileInput[];
  actions: TileAction[];
}

const each = <T>(value: unknown, read: (raw: Fields) => T | null): T[] =>
  (Array.isArray(value) ? value : []).flatMap((one) => {
    const result = isRecord(one) ? read(one) : null;
    return result ? [result] : [];
  });
const oneOf = <T extends string>(value: unknown, known: readonly T[], otherwise: T): T =>
  known.find((one) => one === value) ?? otherwise;
const webAddress = (value: unknown) => (/^https?:\/\//i.test(text(value)) ? text(value) : null);

/** The service's states in which the person has nothing to do. In any other state, the tile is open. */
const STATES: [Tile['state'], string[]][] = [
  ['working', ['working', 'running', 'sending']],
  ['done', ['done', 'completed', 'decided', 'answered', 'sent', 'accepted', 'approved']],
  ['declined', ['declined', 'denied', 'rejected', 'discarded', 'dismissed']],
  ['expired', ['expired']],
];

/** Reads the tile of an agent's message. Unknown parts are left out. */
export function parseTile(raw: unknown): Tile | null {
  if (!isRecord(raw)) return null;
  return {
    module: text(raw.module) || null,
    title: text(raw.title),
    text: text(raw.text),
    state: STATES.find(([, names]) => names.includes(text(raw.state)))?.[0] ?? 'open',
    rev: typeof raw.rev === 'number' ? raw.rev : 0,
    result: text(raw.result),
    images: each(raw.images, (image) => ({
      id: text(image.id) || text(image.url),
      thumb: text(image.thumb),
      url: text(image.url),
      alt: text(image.alt),
      attachment_id: text(image.attachment_id) || null,
    })),
    charts: [raw.chart, ...(Array.isArray(raw.charts) ? raw.charts : [])].flatMap(
      (one) => parseChart(one) ?? [],
    ),
    inputs: each(raw.inputs, (input) =>
      text(input.id)
        ? {
            id: text(input.id),
            label: text(input.label) || text(input.id),
            type: oneOf(
              input.type,
              ['text', 'textarea', 'number', 'date', 'select', 'checkbox'] as const,
              'text',
            ),
            value: typeof input.value === 'boolean' ? input.value : text(input.value),
            required: input.required === true,
            options: each(input.options, (option) => ({
              value: text(option.value),
              label: text(option.label) || text(option.value),
            })).filter((option) => option.value),
          }
        : null,
    ),
    actions: each(raw.actions, (action) =>
      text(action.id)
        ? {
            id: text(action.id),
            label: text(action.label) || text(action.id),
            style: oneOf(action.style, ['primary', 'secondary', 'danger'] as const, 'secondary'),
            url: webAddress(action.url),
          }
        : null,
    ),
  };
}

/** Returns the ids of the attachments that the tile itself shows. */
export const tileAttachmentIds = (tile: Tile): string[] =>
  tile.images.flatMap((image) => image.attachment_id ?? []);

/** Returns whether a text is only the placeholder for clients that can't show tiles. */
export const isTilePlaceholder = (content: string): boolean =>
  /^\s*(\[(tile|kachel)[^\]]*\]\s*)?$/i.test(content);
