/*
 * Turns tabs into the options of `Segmented` by passing each `id` as `value` and the other fields
 * unchanged. The selection stays with the caller, through `value` and `onChange`.
 */
import { Segmented } from 'bolm-ui/segmented';

interface AreaTab<V extends string> {
  id: V;
  label: string;
  n?: number;
  dot?: boolean;
  /** Shows a dividing line before this tab. */
  split?: boolean;
}

interface AreaTabsProps<V extends string> {
  items: readonly AreaTab<V>[];
  value: V;
  onChange: (id: V) => void;
  label: string;
}

export const AreaTabs = <V extends string>({ items, ...rest }: AreaTabsProps<V>) => (
  <Segmented
    {...rest}
    kind="tabs"
    className="ar-tabs"
    options={items.map(({ id, ...item }) => ({ ...item, value: id }))}
  />
);
