import type { StageRect } from '@shared/ipc/kinds/stage';
import { type Fields, isRecord, recordOf, textOrNumber } from 'bolm-ui/fields';

export type Tone = 'info' | 'neutral' | 'success' | 'danger';
export type Side = 'top' | 'bottom' | 'left' | 'right';
export type Corner = `${'top' | 'bottom'}-${'left' | 'right'}`;

interface Action {
  id: string;
  label: string;
  style: 'primary' | 'secondary';
}

export type Block =
  | { type: 'text'; text: string }
  | { type: 'facts'; items: { label: string; value: string }[] }
  | { type: 'status'; label: string; tone: Tone }
  | { type: 'list'; items: { title: string; trailing: string; tone: Tone }[] }
  | { type: 'progress'; value: number | null; label: string };

interface Shared {
  id: string;
  agentId: string;
  /** In ms since 1970. Without it, the element stays until its agent removes it or its run ends. */
  expiresAt?: number;
}
export interface HighlightElement extends Shared {
  kind: 'highlight';
  rect: StageRect;
  label: string;
  tone: Tone;
}
export interface CalloutElement extends Shared {
  kind: 'callout';
  anchor: StageRect;
  text: string;
  tone: Tone;
  side?: Side;
}
export interface AskElement extends Shared {
  kind: 'ask';
  text: string;
  actions: Action[];
  anchor?: StageRect;
  expiresAt: number;
  /** When the agent stops waiting, in ms since 1970. Time during which the question was hidden doesn't extend it. */
  latestAt: number;
}
export interface CardElement extends Shared {
  kind: 'card';
  title: string;
  subtitle: string;
  anchor?: StageRect;
  corner: Corner;
  body: Block[];
}
export type ScreenElement = HighlightElement | CalloutElement | AskElement | CardElement;

const MOST_ACTIONS = 4;
const MOST_BLOCKS = 8;
const MOST_ITEMS = 8;
const DAY_S = 24 * 60 * 60;

/** Invisible characters that could display text in another order than it is written. */
const DIRECTION_MARKS = /\p{Bidi_Control}/gu;

function words(value: unknown, most: number): string {
  const text = textOrNumber(value).replace(DIRECTION_MARKS, '').trim();
  return text.length > most ? `${text.slice(0, most - 1).trimEnd()}…` : text;
}

const oneOf = <T extends string>(value: unknown, known: readonly T[]): T | undefined =>
  known.find((one) => one === value);
const toneOf = (value: unknown): Tone => oneOf(value, ['neutral', 'success', 'danger']) ?? 'info';
const numberOf = (value: unknown): number =>
  typeof value === 'string' && value.trim() ? Number(value) : typeof value === 'number' ? value : Number.NaN;

/** Returns a rectangle in whole points, clipped to the display, or undefined if no part of it is visible. */
function rectOf(value: unknown, size: { width: number; height: number }): StageRect | undefined {
  const raw = recordOf(value);
  const [x, y, w, h] = [raw.x, raw.y, raw.w, raw.h].map(numberOf) as [number, number, number, number];
  const left = Math.round(Math.max(0, x));
  const top = Math.round(Math.max(0, y));
  const right = Math.round(Math.min(size.width, x + w));
  const bottom = Math.round(Math.min(size.height, y + h));
  // Comparisons with NaN are false, so invalid numbers return undefined too.
  return right > left && bottom > top ? { x: left, y: top, w: right - left, h: bottom - top } : undefined;
}

const each = <T>(value: unknown, most: number, read: (raw: Fields) => T | null): T[] =>
  (Array.isArray(value) ? value : [])
    .flatMap((one) => (isRecord(one) ? (read(one) ?? []) : []) as T | [])
    .slice(0, most);

function blockOf(raw: Fields): Block | null {
  switch (raw.type) {
    case 'text': {
      const text = words(raw.text, 600);
      return text ? { type: 'text', text } : null;
    }
    case 'facts': {
      const items = each(raw.items, MOST_ITEMS, (item) => ({
        label: words(item.label, 40),
        value: words(item.value, 120),
      }));
      return items.length > 0 ? { type: 'facts', items } : null;
    }
    case 'status': {
      const label = words(raw.label, 80);
      return label ? { type: 'status', label, tone: toneOf(raw.tone) } : null;
    }
    case 'list': {
      const items = each(raw.items, MOST_ITEMS, (item) => ({
        title: words(item.title, 80),
        trailing: words(item.trailing, 12),
        tone: toneOf(item.tone),
      }));
      return items.length > 0 ? { type: 'list', items } : null;
    }
    case 'progress': {
      const value = numberOf(raw.value);
      return {
        type: 'progress',
        value: Number.isFinite(value) ? Math.min(1, Math.max(0, value)) : null,
        label: words(raw.label, 60),
      };
    }
    default:
      return null;
  }
}

/** Reads the answers to a question. It drops those with a repeated id, which the agent couldn't tell apart. */
const actionsOf = (value: unknown): Action[] =>
  each(value, MOST_ACTIONS, (raw) => {
    const id = textOrNumber(raw.id);
    const style: Action['style'] = raw.style === 'primary' ? 'primary' : 'secondary';
    return id ? { id, label: words(raw.label, 40) || words(id, 40), style } : null;
  }).filter(({ id }, at, all) => all.findIndex((other) => other.id === id) === at);

interface Reading {
  agentId: string;
  size: { width: number; height: number };
  now: number;
  /** How long the agent waits for an answer. */
  waitMs: number;
}

/** A question ends this long before its agent stops waiting, so that no answer comes too late. */
const EARLIER_MS = 500;

/** Reads an element that an agent wants to show, and shortens long texts and lists. Returns null if it is invalid. */
export function readElement(args: Fields, { agentId, size, now, waitMs }: Reading): ScreenElement | null {
  const rect = rectOf(args.rect, size);
  const ttl = typeof args.ttl === 'number' && Number.isFinite(args.ttl) ? args.ttl : null;
  const own = (kind: ScreenElement['kind']) => ({
    id: textOrNumber(args.id) || kind,
    agentId,
    ...(ttl !== null && { expiresAt: now + Math.min(Math.max(ttl, 1), DAY_S) * 1000 }),
  });
  const text = words(args.text, 500);
  switch (args.kind) {
    case 'highlight':
      if (!rect) return null;
      return {
        ...own('highlight'),
        kind: 'highlight',
        rect,
        label: words(args.label, 80),
        tone: toneOf(args.tone),
      };
    case 'callout': {
      if (!rect || !text) return null;
      const side = oneOf(args.side, ['top', 'bottom', 'left', 'right']);
      return { ...own('callout'), kind: 'callout', anchor: rect, text, tone: toneOf(args.tone), side };
    }
    case 'ask': {
      const actions = actionsOf(args.actions);
      if (!text || actions.length === 0) return null;
      const latestAt = now + waitMs - EARLIER_MS;
      const expiresAt = Math.min(now + Math.min(Math.max(ttl ?? 60, 1), 90) * 1000, latestAt);
      return { ...own('ask'), kind: 'ask', text, actions, anchor: rect, expiresAt, latestAt };
    }
    case 'card': {
      const title = words(args.title, 80);
      const body = each(args.body, MOST_BLOCKS, blockOf);
      if (!title && body.length === 0) return null;
      // A requested place that isn't visible is the agent's mistake, so it gets an error instead of a card elsewhere.
      if (args.rect !== undefined && args.rect !== null && !rect) return null;
      const corner = oneOf(args.corner, ['top-left', 'top-right', 'bottom-left', 'bottom-right']);
      const subtitle = words(args.subtitle, 120);
      return {
        ...own('card'),
        kind: 'card',
        title,
        subtitle,
        anchor: rect,
        corner: corner ?? 'top-right',
        body,
      };
    }
    default:
      return null;
  }
}
