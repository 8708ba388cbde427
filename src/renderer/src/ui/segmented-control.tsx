/*
 * Offers the Segmented control of the library in two forms, a plain choice and a tab bar that
 * fills its width.
 */
import { Segmented, type SegmentedProps } from 'bolm-ui/segmented';

/**
 * Without kind in the props, the tab look is reached through PaneTabs.
 */
type SegmentedControlProps<V extends string> = Omit<SegmentedProps<V>, 'kind'>;

export function SegmentedControl<V extends string>(props: SegmentedControlProps<V>) {
  return <Segmented {...props} />;
}

interface PaneTabsProps<V extends string> {
  items: readonly { id: V; label: string }[];
  value: V;
  onChange: (id: V) => void;
  label: string;
}

/**
 * Renames each id to value, so onChange reports the id.
 */
export function PaneTabs<V extends string>({ items, ...rest }: PaneTabsProps<V>) {
  return (
    <Segmented
      {...rest}
      kind="tabs"
      fill
      className="ap-tabs"
      options={items.map(({ id, label }) => ({ value: id, label }))}
    />
  );
}
