import { Popover as Radix } from 'radix-ui';
import { type ReactNode, useMemo } from 'react';

interface AnchoredPopoverProps {
  /** The control that opens and closes the popover, which appears below it. */
  anchor: HTMLElement;
  onClose: () => void;
  children: ReactNode;
  label: string;
  width?: number;
  align?: 'start' | 'end';
}

/** A popover below a control. It is open as long as it is rendered. */
export function AnchoredPopover(props: AnchoredPopoverProps) {
  const { anchor, onClose, children, label, width = 300, align = 'start' } = props;
  const virtualRef = useMemo(() => ({ current: anchor }), [anchor]);
  return (
    <Radix.Root open onOpenChange={(open) => open || onClose()}>
      <Radix.Anchor virtualRef={virtualRef} />
      <Radix.Portal>
        <Radix.Content
          className="ar-scope ar-pop"
          aria-label={label}
          align={align}
          side="bottom"
          sideOffset={6}
          collisionPadding={8}
          style={{ width }}
          onInteractOutside={(event) => {
            if (anchor.contains(event.target as Node)) event.preventDefault();
          }}
          onCloseAutoFocus={(event) => {
            event.preventDefault();
            // If something else has the focus, the person clicked it and has moved on.
            if (!document.activeElement || document.activeElement === document.body) anchor.focus();
          }}
        >
          {children}
        </Radix.Content>
      </Radix.Portal>
    </Radix.Root>
  );
}
