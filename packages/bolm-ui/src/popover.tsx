/*
 * Wraps the Radix popover with the kit's spacing, styling and rule for focus. The caller may
 * control it through `open` and `onOpenChange`; without `open`, Radix keeps the state itself. On
 * closing, focus follows Radix's default only if `isFocusFree` allows it.
 */
import { Popover as Radix } from 'radix-ui';
import type { ReactElement, ReactNode } from 'react';
import { cx } from './cx';
import { isFocusFree } from './return-focus';

export interface PopoverProps {
  /**
   * Must be a single element that takes a ref and passes its props on, since `asChild` merges
   * Radix's handlers into it.
   */
  trigger: ReactElement;
  label: string;
  children: ReactNode;
  side?: 'top' | 'right' | 'bottom' | 'left';
  align?: 'start' | 'center' | 'end';
  width?: number;
  open?: boolean;
  onOpenChange?: (open: boolean) => void;
  className?: string;
}

export function Popover(props: PopoverProps) {
  const { trigger, label, children, side, align = 'start', width, open, onOpenChange, className } = props;
  return (
    <Radix.Root open={open} onOpenChange={onOpenChange}>
      <Radix.Trigger asChild>{trigger}</Radix.Trigger>
      <Radix.Portal>
        <Radix.Content
          className={cx('bw-popover', className)}
          aria-label={label}
          side={side}
          align={align}
          sideOffset={6}
          collisionPadding={8}
          style={{ width }}
          data-padded
          onCloseAutoFocus={(event) => {
            // Whoever pressed something else has moved on.
            if (!isFocusFree()) event.preventDefault();
          }}
        >
          {children}
        </Radix.Content>
      </Radix.Portal>
    </Radix.Root>
  );
}
