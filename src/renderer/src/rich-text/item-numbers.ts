import type { List, ListItem } from 'mdast';
import type { Extension } from 'mdast-util-from-markdown';

const last = new WeakMap<List, { written: number; shown: number }>();

/** Lists count by themselves. An item with another number keeps it; a 1 that is repeated means "count for me". */
export function numberItem(list: List, item: ListItem, written: number): void {
  const before = last.get(list);
  const counted = before ? before.shown + 1 : written;
  const keeps = written !== counted && !(written === 1 && before?.written === 1);
  if (keeps) item.data = { hProperties: { value: `${written}` } };
  last.set(list, { written, shown: keeps ? written : counted });
}

export const itemNumbers: Extension = {
  exit: {
    listItemValue(token) {
      const [list, item] = this.stack.slice(-2) as [List, ListItem];
      numberItem(list, item, Number(this.sliceSerialize(token)));
    },
  },
};
