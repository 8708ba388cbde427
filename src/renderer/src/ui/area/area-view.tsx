import { cx } from 'bolm-ui/cx';
import { type ComponentProps, type ReactNode, useRef } from 'react';
import { useIsWide } from './use-is-wide';
import './area.css';
import './area-rows.css';
import './area-layers.css';

interface AreaViewProps extends Pick<ComponentProps<'section'>, 'onDragOver' | 'onDragLeave' | 'onDrop'> {
  label: string;
  className?: string;
  /** Marks the page for the product tour. */
  tour?: string;
  /** Renders the page. `wide` means that there is room for two columns. */
  children: (wide: boolean) => ReactNode;
}

/** The page of a work area, which replaces the channel in the main area. */
export function AreaView({ label, className, tour, children, ...drag }: AreaViewProps) {
  const section = useRef<HTMLElement>(null);
  const wide = useIsWide(section);
  return (
    <section
      {...drag}
      ref={section}
      className={cx('ar-view ar-scope', className)}
      aria-label={label}
      data-tour={tour}
      data-wide={wide || undefined}
    >
      {children(wide)}
    </section>
  );
}
