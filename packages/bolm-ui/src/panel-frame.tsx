/*
 * Lays out a side panel from what the caller passes in and keeps no state of its own. The back and
 * close buttons exist only if their callbacks are given, and pressing one just calls it, so the
 * owner decides whether the panel goes away.
 */
import type { ReactNode, Ref } from 'react';
import { cx } from './cx';
import { IconButton } from './icon-button';
import { useKitText } from './texts';

export interface PanelFrameProps {
  title?: ReactNode;
  /** Accessible name of the panel, if the title isn't plain text. */
  label?: string;
  sub?: ReactNode;
  children: ReactNode;
  onClose?: () => void;
  closeLabel?: string;
  /**
   * Only handed to the close button, so it has no effect without `onClose`. The panel itself
   * listens for no key.
   */
  closeShortcut?: string;
  onBack?: () => void;
  backLabel?: string;
  /**
   * Rendered without a wrapper between the titles and the close button, so these nodes become
   * direct children of the header.
   */
  actions?: ReactNode;
  foot?: ReactNode;
  className?: string;
  ref?: Ref<HTMLElement>;
}

/** A side panel with a header, scrolling content and a footer. */
export function PanelFrame(props: PanelFrameProps) {
  const { title, label, sub, children, onClose, closeLabel, closeShortcut, onBack, backLabel } = props;
  const { actions, foot, className, ref } = props;
  // Called on every render, even when neither button shows, because hooks must not depend on
  // conditions.
  const text = useKitText();
  return (
    <section
      ref={ref}
      className={cx('bw-panel', className)}
      aria-label={label ?? (typeof title === 'string' ? title : undefined)}
    >
      <header className="bw-panel-head">
        {onBack && (
          <IconButton
            icon="chevronLeft"
            label={backLabel ?? text('back')}
            tipSide="bottom"
            onClick={onBack}
          />
        )}
        <div className="bw-panel-titles">
          {title && <h2 className="bw-panel-title">{title}</h2>}
          {sub && <p className="bw-panel-sub">{sub}</p>}
        </div>
        {actions}
        {onClose && (
          <IconButton
            icon="x"
            label={closeLabel ?? text('close')}
            shortcut={closeShortcut}
            tipSide="bottom"
            onClick={onClose}
          />
        )}
      </header>
      <div className="bw-panel-body bw-scroll">{children}</div>
      {foot && <footer className="bw-panel-foot">{foot}</footer>}
    </section>
  );
}
