export type CapsuleMode = 'expanded' | 'minimized';

export interface Size {
  width: number;
  height: number;
}

/** In points from the display's left and top edge. */
export interface NotchArea {
  left: number;
  right: number;
  height: number;
}

/** Dimensions of the capsule in points, for both its window and its page. */
export const ISLAND = {
  pillH: 34,
  pillW: 76,
  /** Width of the minimised capsule when it shows the number of several agents. */
  pillWMany: 100,
  width: 360,
  /** Height of a single agent's row, or of the header above several. */
  rowH: 64,
  listRowH: 52,
  listPad: 8,
  /** The list is at most this many rows high, and scrolls if there are more. */
  maxRows: 4,
  /** How far the capsule extends beyond the notch on each side. */
  wing: 46,
  messageLineH: 18,
  messageChars: 46,
  messageCharsWide: 78,
  messageToggleH: 22,
  messageWidth: 560,
  messageMaxH: 420,
  /** Capsule and spoken answer together stay within this share of the display's height. */
  messageScreenShare: 0.6,
} as const;

const PROGRESS_H = 22;
const MESSAGE_GAP = 10;
const FOLDED_LINES = 3;

interface ExtraInput {
  progress?: boolean;
  messageChars?: number;
  /** Height of the spoken answer as measured by the page. */
  messageHeight?: number | null;
  /** The folded answer has more lines than it shows. */
  overflow?: boolean;
  expanded?: boolean;
  maxMessageH?: number;
}

/** Returns the height that a progress line or a spoken answer adds to a single row. */
export function islandExtra(input: ExtraInput): number {
  const { progress, messageChars = 0, messageHeight, overflow, expanded } = input;
  const start = progress ? PROGRESS_H : 0;
  if (!messageChars) return start;
  const measured = messageHeight && messageHeight > 0 ? messageHeight : null;
  const line = ISLAND.messageLineH;
  if (expanded) {
    const text = measured ?? Math.ceil(messageChars / ISLAND.messageCharsWide) * line;
    const height = Math.min(text, input.maxMessageH ?? ISLAND.messageMaxH);
    return start + Math.max(line, Math.round(height)) + MESSAGE_GAP + ISLAND.messageToggleH;
  }
  const lines = measured ? Math.round(measured / line) : Math.ceil(messageChars / ISLAND.messageChars);
  const shown = Math.min(Math.max(lines, 1), FOLDED_LINES);
  return start + shown * line + MESSAGE_GAP + (overflow ? ISLAND.messageToggleH : 0);
}

/** Returns the maximum height of an unfolded answer on a display. */
export function messageMaxHeight(displayHeight: number, notchHeight = 0): number {
  const room = Math.floor(displayHeight * ISLAND.messageScreenShare) - notchHeight;
  const text = room - ISLAND.rowH - MESSAGE_GAP - ISLAND.messageToggleH;
  return Math.max(Math.min(text, ISLAND.messageMaxH), FOLDED_LINES * ISLAND.messageLineH);
}

interface SizeInput {
  mode: CapsuleMode;
  count: number;
  listOpen: boolean;
  notch?: NotchArea | null;
  extra?: number;
  /** A spoken answer is unfolded, which needs more width. */
  wide?: boolean;
}

export function islandSize({ mode, count, listOpen, notch, extra = 0, wide }: SizeInput): Size {
  const many = count > 1;
  const aroundNotch = notch ? notch.right - notch.left + 2 * ISLAND.wing : 0;
  if (mode === 'minimized') {
    if (notch) return { width: Math.round(aroundNotch), height: Math.round(notch.height) };
    return { width: many ? ISLAND.pillWMany : ISLAND.pillW, height: ISLAND.pillH };
  }
  const list = listOpen ? Math.min(count, ISLAND.maxRows) * ISLAND.listRowH + ISLAND.listPad : 0;
  const body = ISLAND.rowH + (many ? list : Math.max(0, extra));
  const width = wide && !many ? ISLAND.messageWidth : ISLAND.width;
  return {
    width: Math.round(Math.max(width, aroundNotch)),
    height: Math.round((notch?.height ?? 0) + body),
  };
}
