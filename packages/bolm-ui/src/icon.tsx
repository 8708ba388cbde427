import { memo, type ReactNode } from 'react';
import { cx } from './cx';
import { type IconName, iconComponent } from './icon-names';

export type { IconName } from './icon-names';

export interface IconProps {
  name: IconName;
  size?: number;
  className?: string;
}

/** Drawn once: icons stand in every row, and what they show rarely changes with the row. */
export const Icon = memo(function Icon({ name, size = 16, className }: IconProps) {
  const Drawing = iconComponent(name);
  const common = {
    className: cx('bw-icon', className),
    width: size,
    height: size,
    'aria-hidden': true,
    focusable: false,
  } as const;
  // The service may know icons that this version doesn't: they keep their space.
  if (!Drawing) return <svg {...common} viewBox="0 0 16 16" fill="none" />;
  // Small icons need the heavier line to keep their weight beside text.
  return <Drawing {...common} size={size} strokeWidth={size < 15 ? 2 : 1.75} />;
});

/** Where either an icon's name or any other picture may stand. */
export const iconOr = (icon: IconName | ReactNode, size?: number): ReactNode =>
  typeof icon === 'string' ? <Icon name={icon as IconName} size={size} /> : icon;
