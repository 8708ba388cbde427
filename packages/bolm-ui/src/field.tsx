/*
 * Frames a form control with its label and one note below it. The control is drawn by the
 * `children` function, which has to put the id and ARIA attributes it receives on the control, or
 * the label and note point at nothing.
 */
import { type ReactNode, useId } from 'react';
import { cx } from './cx';

export interface FieldFrameProps {
  label?: ReactNode;
  hint?: ReactNode;
  error?: ReactNode;
  /** Hides the label, except from assistive technology. */
  quietLabel?: boolean;
  className?: string;
}

interface FieldProps extends FieldFrameProps {
  id?: string;
  /** Renders the control with the id and attributes that connect it to its label, hint and error. */
  children: (control: { id: string; 'aria-describedby'?: string; 'aria-invalid'?: true }) => ReactNode;
}

export function Field({ label, hint, error, quietLabel, className, id: given, children }: FieldProps) {
  const own = useId();
  // An id from the caller wins, and the label and the note's id follow it.
  const id = given ?? own;
  // An error replaces the hint, so a single id is enough for `aria-describedby`.
  const note = error || hint;
  return (
    <div className={cx('bw-field', className)}>
      {label && (
        <label className={quietLabel ? 'bw-sr' : 'bw-label'} htmlFor={id}>
          {label}
        </label>
      )}
      {children({
        id,
        ...(note ? { 'aria-describedby': `${id}-note` } : null),
        ...(error ? { 'aria-invalid': true as const } : null),
      })}
      {note && (
        <p
          className="bw-hint"
          id={`${id}-note`}
          data-tone={error ? 'error' : undefined}
          role={error ? 'alert' : undefined}
        >
          {note}
        </p>
      )}
    </div>
  );
}
