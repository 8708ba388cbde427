/*
 * Shows the trimmed text of an error, with buttons to unfold and copy it where they apply. The
 * full text is rendered even while folded; the component only marks the state with `data-open`,
 * which is also set for short errors. The `line` variant has no copy button, but a long error can
 * still be unfolded there.
 */
import { useState } from 'react';
import { Icon } from '../icon';
import { IconButton } from '../icon-button';
import { useCopied } from './use-copied';

export interface ErrorBoxLabels {
  copy: string;
  copied: string;
  /**
   * The label of the copy button until the text is copied, while `copy` is its tip.
   */
  copyError: string;
  expand: string;
  collapse: string;
}

interface ErrorBoxProps {
  error: string;
  labels: ErrorBoxLabels;
  /** `line`: one quiet line instead of a box. */
  variant?: 'box' | 'line';
}

/** Longer errors are folded to their first lines. */
const LONG_CHARS = 220;

/** Shows the original text of an error. People can unfold and copy it. */
export function ErrorBox({ error, labels, variant = 'box' }: ErrorBoxProps) {
  const [open, setOpen] = useState(false);
  const [copied, copy] = useCopied();
  const text = error.trim();
  // Either limit is enough: 221 characters on one line count as long, and so do four very short
  // lines. Exactly 220 characters on three lines do not.
  const long = text.length > LONG_CHARS || text.split('\n').length > 3;
  return (
    <div className="bw-error" data-variant={variant} data-open={open || !long || undefined}>
      <Icon name="alert" size={14} />
      <span className="bw-error-text">{text}</span>
      <span className="bw-error-tools">
        {long && (
          <IconButton
            size="sm"
            icon={open ? 'chevronUp' : 'chevronDown'}
            label={open ? labels.collapse : labels.expand}
            aria-expanded={open}
            onClick={() => setOpen(!open)}
          />
        )}
        {variant === 'box' && (
          <IconButton
            size="sm"
            icon={copied ? 'check' : 'copy'}
            label={copied ? labels.copied : labels.copyError}
            tip={copied ? labels.copied : labels.copy}
            onClick={() => copy(text)}
          />
        )}
      </span>
    </div>
  );
}
