/*
 * Draws a shaded copy of the text behind a field, and below it a note whose menu lets the person
 * change what is replaced. The caller owns the text, the spans and the modes; only the term
 * selected when the menu opens is kept here. The sorted spans feed both the copy and the count,
 * and are then reduced to one per distinct text for the menu. Choices go out through the
 * callbacks, and the marks change only when new props arrive.
 */
import { type ReactNode, useRef, useState } from 'react';
import { Icon } from '../icon';
import { Menu, MenuItem, MenuLabel, MenuSeparator } from '../menu';
import type { PseudonymMode } from './pseudonym-chip';
import { cleanTerm, type PseudonymSpan } from './spans';

export interface MarksFieldLabels {
  one: string;
  /** With {n}. */
  many: string;
  about: string;
  reject: string;
  /** With {term}. */
  add: string;
}

export const marksFieldLabels: Record<'de' | 'en', MarksFieldLabels> = {
  de: {
    one: '1 Angabe wird für die KI ersetzt',
    many: '{n} Angaben werden für die KI ersetzt',
    about: 'Auswählen, was die KI doch lesen darf',
    reject: 'Nicht ersetzen',
    add: '„{term}“ immer schützen',
  },
  en: {
    one: '1 detail is replaced for the AI',
    many: '{n} details are replaced for the AI',
    about: 'Choose what the AI may read after all',
    reject: 'Don’t replace',
    add: 'Always protect “{term}”',
  },
};

export interface MarksFieldProps {
  /** The text as it stands in the field. */
  text: string;
  /**
   * Offsets into `text`, in any order but without overlaps: the copy is built in one pass from
   * left to right, so overlapping spans would repeat characters and shift everything after them.
   */
  spans: readonly PseudonymSpan[];
  /** By real text: whether a mark shows it or what the AI reads. */
  modes: Readonly<Record<string, PseudonymMode>>;
  onMode: (original: string, mode: PseudonymMode) => void;
  labels: MarksFieldLabels;
  typeLabel: (type: string) => string;
  /**
   * If given, choosing an item rejects its span and `onMode` is never called.
   */
  onReject?: (span: PseudonymSpan) => void;
  onAdd?: (term: string) => void;
  addDisabled?: boolean;
  /** One textarea. */
  children: ReactNode;
}

/** Shades, behind a text field, what the AI will not get to read, and says so below it. */
export function MarksField(props: MarksFieldProps) {
  const { text, spans, modes, onMode, labels, typeLabel, onReject, onAdd, addDisabled, children } = props;
  const box = useRef<HTMLDivElement>(null);
  const [selected, setSelected] = useState('');
  const marks = [...spans].sort((a, b) => a.start - b.start);
  // The Map keeps one span per real text, in the order of first appearance but with the data of
  // the last one. A text marked twice counts as 2 in the note, yet gets one menu item.
  const values = [...new Map(marks.map((span) => [span.original, span])).values()];

  // The end of the previous mark. For "Call 12345 now" with a mark from 5 to 10, the loop yields
  // "Call " and the marked "12345", and leaves `at` at 10, so the tail " now" follows.
  let at = 0;
  const mirror = marks.map((span) => {
    const before = text.slice(at, span.start);
    at = span.end;
    return (
      <span key={span.start}>
        {before}
        <mark>{text.slice(span.start, span.end)}</mark>
      </span>
    );
  });
  return (
    <div className="bw-marks">
      <div ref={box} className="bw-marks-field">
        {marks.length > 0 && (
          <div className="bw-marks-mirror" aria-hidden>
            {mirror}
            {text.slice(at)}{' '}
          </div>
        )}
        {children}
      </div>
      {marks.length > 0 && (
        <Menu
          side="top"
          onOpenChange={(open) => {
            // The selection is read as the menu opens, from the field itself, because a textarea
            // keeps its selection offsets when it loses focus.
            const field = box.current?.querySelector('textarea');
            if (open && field)
              setSelected(cleanTerm(field.value.slice(field.selectionStart, field.selectionEnd)));
          }}
          trigger={
            <button type="button" className="bw-marks-note">
              <Icon name="shield" size={12} />
              {marks.length === 1 ? labels.one : labels.many.replace('{n}', String(marks.length))}
            </button>
          }
        >
          <MenuLabel>{labels.about}</MenuLabel>
          {values.map((span) => {
            const shown = modes[span.original] === 'placeholder' ? span.placeholder : span.original;
            return (
              <MenuItem
                key={span.original}
                sub={`${typeLabel(span.type)} · ${onReject ? labels.reject : span.placeholder}`}
                onSelect={(event) => {
                  if (onReject) return onReject(span);
                  event.preventDefault();
                  // A text without an entry in `modes` counts as real, so its first toggle asks
                  // for the placeholder.
                  onMode(span.original, modes[span.original] === 'placeholder' ? 'real' : 'placeholder');
                }}
              >
                {shown}
              </MenuItem>
            );
          })}
          {onAdd && selected && (
            <>
              <MenuSeparator />
              <MenuItem icon="eyeOff" disabled={addDisabled} onSelect={() => onAdd(selected)}>
                {labels.add.replace('{term}', selected)}
              </MenuItem>
            </>
          )}
        </Menu>
      )}
    </div>
  );
}
