import type { Link, Node, Parent, PhrasingContent } from 'mdast';

/** The marks that a recognised piece of text can carry. */
export type Mark = 'data-mention' | 'data-pseudo' | 'data-human' | 'data-me' | 'data-channel';

export interface MarkSpan extends Parent {
  type: 'markSpan';
  mark: Mark;
  value: string;
  children: [{ type: 'text'; value: string }];
}

/** Ends a line like a break, but keeps the next one's indentation, as in HTML. */
interface LineFeed extends Node {
  type: 'lineFeed';
}

declare module 'mdast' {
  interface PhrasingContentMap {
    markSpan: MarkSpan;
    lineFeed: LineFeed;
  }
  interface RootContentMap {
    markSpan: MarkSpan;
    lineFeed: LineFeed;
  }
  interface LinkData {
    /** One of a list of sources in brackets. */
    source?: boolean;
  }
  interface ListItemData {
    /** As typed before the item. */
    number?: number;
  }
}

export const markSpan = (mark: Mark, value: string, written: string): MarkSpan => ({
  type: 'markSpan',
  mark,
  value,
  children: [{ type: 'text', value: written }],
});

export const isSource = (link: Link): boolean => link.data?.source === true;

export const textNode = (value: string): PhrasingContent => ({ type: 'text', value });

export const hasChildren = (node: Node): node is Parent => 'children' in node;
