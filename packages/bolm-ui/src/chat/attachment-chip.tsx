/*
 * Shows attachments as chips and holds them in a tray that can scroll. A chip has no state of its
 * own: its props choose between picture and icon, and between upload progress and a line with the
 * error or the size. The tray knows its chips just as children and compares their number between
 * renders to notice a new one.
 */
import { Children, type ReactNode, useLayoutEffect, useRef } from 'react';
import { formatBytes } from '../format';
import { Icon, type IconProps } from '../icon';
import { IconButton } from '../icon-button';
import { useKitLanguage } from '../language';
import { Picture } from '../picture';
import { ProgressBar } from '../progress-bar';
import { useKitText } from '../texts';
import { fileIcon } from './file-icon';

interface AttachmentChipProps {
  name: string;
  size?: number;
  /** Media type or `image`. */
  kind?: string | null;
  /** URL of a small picture. */
  preview?: string | null;
  /**
   * Chooses the icon and whether progress is shown. The error text is separate: it appears
   * whenever `error` is set, except during an upload, when the progress bar takes its place.
   */
  state?: 'uploading' | 'done' | 'error';
  /** Progress of the upload, from 0 to 1. */
  progress?: number;
  error?: string;
  removeLabel?: string;
  /**
   * Without it the chip has no remove button.
   */
  onRemove?: () => void;
}

export function AttachmentChip(props: AttachmentChipProps) {
  const { name, size, kind, preview, state = 'done', progress, error, removeLabel, onRemove } = props;
  const language = useKitLanguage();
  const text = useKitText();
  // The short form `image` isn't a media type, so it is widened to one before the icon is chosen.
  const mime = kind === 'image' ? 'image/*' : kind;
  return (
    <div className="bw-attach" data-state={state} title={name}>
      <span className="bw-attach-art">
        {preview ? (
          <Picture src={preview} alt="" instead={<Icon name="image" />} />
        ) : (
          <Icon name={state === 'error' ? 'alert' : fileIcon(mime, name)} />
        )}
      </span>
      <span className="bw-attach-text">
        <span className="bw-attach-name">{name}</span>
        {state === 'uploading' ? (
          <ProgressBar value={progress} label={`${text('uploading')}: ${name}`} />
        ) : (
          <span className="bw-attach-note" role={error ? 'alert' : undefined}>
            {error ?? (size === undefined ? '' : formatBytes(size, language))}
          </span>
        )}
      </span>
      {onRemove && (
        <IconButton
          size="sm"
          icon="x"
          label={`${removeLabel ?? text('remove')}: ${name}`}
          tip={removeLabel ?? text('remove')}
          onClick={onRemove}
        />
      )}
    </div>
  );
}

interface AttachmentTrayProps {
  children?: ReactNode;
  note?: ReactNode;
  noteIcon?: IconProps['name'];
  noteTone?: 'error';
}

export function AttachmentTray({ children, note, noteIcon, noteTone }: AttachmentTrayProps) {
  const chips = useRef<HTMLDivElement>(null);
  const count = Children.count(children);
  // Number of children at the last effect. A ref, since changing it needn't render again. It
  // starts at 0, so a tray that opens with chips also scrolls to its end.
  const before = useRef(0);
  useLayoutEffect(() => {
    const grown = count > before.current;
    // Updated after removals too: going from 3 to 2 doesn't scroll, but going back to 3 does.
    before.current = count;
    // Scrolls to the attachment that was just added.
    if (grown && chips.current) chips.current.scrollTop = chips.current.scrollHeight;
  }, [count]);
  return (
    <div className="bw-tray">
      {children && (
        <div ref={chips} className="bw-tray-chips bw-scroll">
          {children}
        </div>
      )}
      {note && (
        <p className="bw-tray-note" role="status" data-tone={noteTone}>
          {noteIcon && <Icon name={noteIcon} size={14} />}
          {note}
        </p>
      )}
    </div>
  );
}
