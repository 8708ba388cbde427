import { memo, type ReactNode } from 'react';
import { cx } from './cx';
import { type IconName, iconComponent } from './icon-names';

export type { IconName } from './icon-names';

export interface IconProps {
  name: IconName;
  size?: number;
  className?: string;
}

/** Memoised: every row contains icons, and they rarely change when the row does. */
export const Icon = memo(function Icon({ name, size = 16, className }: IconProps) {
  const Drawing = iconComponent(name);
  const common = {
    className: cx('bw-icon', className),
    width: size,
    height: size,
    'aria-hidden': true,
    focusable: false,
  } as const;
  // The service may name an icon that this version doesn't know. Its space stays empty.
  if (!Drawing) return <svg {...common} viewBox="0 0 16 16" fill="none" />;
  // Small icons need thicker lines to match the text next to them.
  return <Drawing {...common} size={size} strokeWidth={size < 15 ? 2 : 1.75} />;
});

/** Renders an icon by its name. Returns any other content as it is. */
export const iconOr = (icon: IconName | ReactNode, size?: number): ReactNode =>
  typeof icon === 'string' ? <Icon name={icon as IconName} size={size} /> : icon;
