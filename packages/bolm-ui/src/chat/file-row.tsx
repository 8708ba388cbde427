/*
 * Lays out a file as one wide button with icon, name and optional details. `action` is placed
 * beside that button, not inside it, because HTML doesn't allow nested buttons.
 */
import type { ReactNode } from 'react';
import { Icon, type IconProps } from '../icon';

interface FileRowProps {
  name: string;
  icon: IconProps['name'];
  meta?: ReactNode;
  /**
   * Without it, the row is still a button, but a click does nothing.
   */
  onOpen?: () => void;
  /** A button at the end, such as download. */
  action?: ReactNode;
}

export function FileRow({ name, icon, meta, onOpen, action }: FileRowProps) {
  return (
    <div className="bw-file">
      <button type="button" className="bw-file-main" onClick={onOpen}>
        <span className="bw-lr-tile">
          <Icon name={icon} />
        </span>
        <span className="bw-file-text">
          <span className="bw-file-name">{name}</span>
          {meta && <span className="bw-file-meta">{meta}</span>}
        </span>
      </button>
      {action}
    </div>
  );
}
