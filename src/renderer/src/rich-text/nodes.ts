import type { Link, Node, Parent, PhrasingContent } from 'mdast';

/** Attributes that mark a recognised piece of text, such as a mention. */
export type Mark = 'data-mention' | 'data-pseudo' | 'data-human' | 'data-me' | 'data-channel';

export interface MarkSpan extends Parent {
  type: 'markSpan';
  mark: Mark;
  value: string;
  children: [{ type: 'text'; value: string }];
}

/** Ends a line like a `break` node, but keeps the indentation of the next line. */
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
    /** Whether the link belongs to a list of sources in brackets. */
    source?: boolean;
  }
  interface ListItemData {
    /** The number that was typed before the item. */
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
