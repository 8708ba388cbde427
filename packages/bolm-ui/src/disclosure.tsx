/*
 * Renders a button that shows or hides the content below it. The open state comes from `open` if
 * the parent passes it, else from the component's own state, and each click reports the wanted
 * state through `onOpenChange`.
 */
import { type ReactNode, useId, useState } from 'react';
import { cx } from './cx';
import { Icon } from './icon';

interface DisclosureProps {
  label: ReactNode;
  children: ReactNode;
  defaultOpen?: boolean;
  open?: boolean;
  onOpenChange?: (open: boolean) => void;
  end?: ReactNode;
  /** Hides the content when closed instead of removing it, so that it stays as the person left it. */
  keep?: boolean;
  className?: string;
}

export function Disclosure(props: DisclosureProps) {
  const { label, children, defaultOpen = false, open, onOpenChange, end, keep, className } = props;
  const [own, setOwn] = useState(defaultOpen);
  const id = useId();
  const shown = open ?? own;
  const [wasShown, setWasShown] = useState(shown);
  // Setting state while rendering is allowed here because the condition is false on the next pass.
  // With `keep`, the content is thus first mounted when it's first opened.
  if (shown && !wasShown) setWasShown(true);
  return (
    <div className={cx('bw-disclosure', className)}>
      <button
        type="button"
        className="bw-disclosure-head"
        aria-expanded={shown}
        aria-controls={shown ? id : undefined}
        onClick={() => {
          // Negates what is visible, not `own`, which may differ while `open` is set.
          setOwn(!shown);
          onOpenChange?.(!shown);
        }}
      >
        <Icon name="chevronRight" size={14} />
        <span>{label}</span>
        {end}
      </button>
      {(shown || (keep && wasShown)) && (
        <div id={id} className="bw-disclosure-body" hidden={!shown}>
          {children}
        </div>
      )}
    </div>
  );
}
