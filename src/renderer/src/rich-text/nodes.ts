import type { Data, Node, Parent, PhrasingContent } from 'mdast';

/** The marks that a recognised piece of text can carry, in the order in which a span is examined. */
export type Mark = 'data-mention' | 'data-pseudo' | 'data-human' | 'data-me' | 'data-channel';

export interface MarkSpan extends Parent {
  type: 'markSpan';
  children: [{ type: 'text'; value: string }];
  data: Data;
}

declare module 'mdast' {
  interface PhrasingContentMap {
    markSpan: MarkSpan;
  }
  interface RootContentMap {
    markSpan: MarkSpan;
  }
}

const PROPERTIES: Record<Mark, string> = {
  'data-mention': 'dataMention',
  'data-pseudo': 'dataPseudo',
  'data-human': 'dataHuman',
  'data-me': 'dataMe',
  'data-channel': 'dataChannel',
};

export const markSpan = (mark: Mark, value: string, written: string): MarkSpan => ({
  type: 'markSpan',
  children: [{ type: 'text', value: written }],
  data: { hName: 'span', hProperties: { [PROPERTIES[mark]]: value } },
});

export const textNode = (value: string): PhrasingContent => ({ type: 'text', value });

export const hasChildren = (node: Node): node is Parent => 'children' in node;
