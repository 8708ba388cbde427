import { type KeyboardEvent, useEffect, useRef, useState } from 'react';
import { translate } from '@/lib/texts/translate';
import {
  CODE_LENGTH,
  changeBox,
  type DigitsChange,
  emptyDigits,
  eraseBefore,
  pasteCode,
} from './code-digits';

interface CodeDigitsInputProps {
  onChange?: (code: string) => void;
  /** Called when all six boxes contain a digit. */
  onDone?: (code: string) => void;
  invalid?: boolean;
  disabled?: boolean;
}

/** Six boxes for a one-time code. To empty them, the parent changes their `key`. */
export function CodeDigitsInput({
  onChange,
  onDone,
  invalid = false,
  disabled = false,
}: CodeDigitsInputProps) {
  const [digits, setDigits] = useState(emptyDigits);
  const boxes = useRef<(HTMLInputElement | null)[]>([]);
  const last = useRef(0);
  const focusBox = (box: number) => boxes.current[Math.min(box, CODE_LENGTH - 1)]?.focus();

  // Disabled boxes lose the focus. Once they are enabled, the person continues in the same box.
  useEffect(() => {
    if (!disabled && document.activeElement === document.body) boxes.current[last.current]?.focus();
  }, [disabled]);

  function update({ digits: next, focus }: DigitsChange): void {
    setDigits(next);
    onChange?.(next.join(''));
    if (focus !== undefined) focusBox(focus);
    if (next.every(Boolean)) onDone?.(next.join(''));
  }

  /**
   * Whether the key is the digit that the box already contains. No change event follows, but the focus has to move on.
   */
  const isTypedAgain = ({ key, ctrlKey, metaKey, altKey }: KeyboardEvent, box: number) =>
    key === digits[box] && !ctrlKey && !metaKey && !altKey;

  function press(event: KeyboardEvent, box: number): void {
    const erased = event.key === 'Backspace' ? eraseBefore(digits, box) : null;
    if (erased) update(erased);
    else if (event.key === 'ArrowLeft' && box > 0) focusBox(box - 1);
    else if (box < CODE_LENGTH - 1 && (event.key === 'ArrowRight' || isTypedAgain(event, box)))
      focusBox(box + 1);
    else return;
    event.preventDefault();
  }

  return (
    <fieldset
      className="ob-code"
      aria-label={translate('auth.codeGroup')}
      data-invalid={invalid || undefined}
    >
      {digits.map((digit, box) => (
        <input
          key={box}
          ref={(input) => {
            boxes.current[box] = input;
          }}
          value={digit}
          inputMode="numeric"
          autoComplete={box === 0 ? 'one-time-code' : 'off'}
          maxLength={CODE_LENGTH}
          aria-label={translate('auth.digit', { n: box + 1 })}
          aria-invalid={invalid || undefined}
          // biome-ignore lint/a11y/noAutofocus: the code is the only thing to enter here
          autoFocus={box === 0}
          disabled={disabled}
          spellCheck={false}
          onFocus={(event) => {
            last.current = box;
            event.currentTarget.select();
          }}
          onChange={(event) => update(changeBox(digits, box, event.currentTarget.value))}
          onKeyDown={(event) => press(event, box)}
          onPaste={(event) => {
            const pasted = pasteCode(event.clipboardData.getData('text'));
            if (!pasted) return;
            event.preventDefault();
            update(pasted);
          }}
        />
      ))}
    </fieldset>
  );
}
