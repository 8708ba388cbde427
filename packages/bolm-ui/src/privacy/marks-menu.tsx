/*
 * Provides the menu parts with which people correct the marks in a text. One set of items serves a
 * single mark, while the note lists every distinct marked text. Nothing is stored here: each
 * choice goes to a callback, and the caller must pass new spans for the marks to change.
 */
import { Icon } from '../icon';
import { Menu, MenuItem, MenuLabel, MenuSeparator } from '../menu';
import type { PseudonymSpan } from './spans';

interface MarksMenuLabels {
  one: string;
  /** The label for several replaced details. {n} is their number. */
  many: string;
  about: string;
  reject: string;
  /** Contains the placeholder {term}. */
  add: string;
  /**
   * Explains, below the item for adding a term, why it is disabled.
   */
  adminOnly: string;
}

export const marksMenuLabels: Record<'de' | 'en', MarksMenuLabels> = {
  de: {
    one: '1 Angabe ersetzt',
    many: '{n} Angaben ersetzt',
    about: 'Was ist kein personenbezogenes Datum?',
    reject: 'Das ist kein personenbezogenes Datum',
    add: '„{term}“ immer ersetzen',
    adminOnly: 'Das können Admins',
  },
  en: {
    one: '1 detail replaced',
    many: '{n} details replaced',
    about: 'What is not personal data?',
    reject: 'This is not personal data',
    add: 'Always replace “{term}”',
    adminOnly: 'Admins can do this',
  },
};

interface AddTermItemProps {
  term: string;
  disabled: boolean;
  labels: MarksMenuLabels;
  onAdd: () => void;
}

/**
 * The term is inserted by a function because a replacement string gives `$` a special meaning: a
 * term containing `$&` would otherwise bring back the text "{term}".
 */
export const AddTermItem = ({ term, disabled, labels, onAdd }: AddTermItemProps) => (
  <MenuItem icon="eyeOff" disabled={disabled} sub={disabled ? labels.adminOnly : undefined} onSelect={onAdd}>
    {labels.add.replace('{term}', () => term)}
  </MenuItem>
);

interface SpanItemsProps {
  span: PseudonymSpan;
  /**
   * May be empty. The heading then shows the placeholder alone, without the dot between them.
   */
  typeLabel: string;
  labels: MarksMenuLabels;
  /**
   * Affects only adding the term; rejecting the mark stays possible.
   */
  addDisabled: boolean;
  onReject: () => void;
  onAdd: () => void;
}

/** The menu items for a personal detail that is marked in a text. */
export const SpanItems = ({ span, typeLabel, labels, addDisabled, onReject, onAdd }: SpanItemsProps) => (
  <>
    <MenuLabel>{[span.placeholder, typeLabel].filter(Boolean).join(' · ')}</MenuLabel>
    <MenuItem icon="x" onSelect={onReject}>
      {labels.reject}
    </MenuItem>
    <MenuSeparator />
    <AddTermItem term={span.original} disabled={addDisabled} labels={labels} onAdd={onAdd} />
  </>
);

interface MarksNoteProps {
  spans: readonly PseudonymSpan[];
  labels: MarksMenuLabels;
  typeLabel: (type: string) => string;
  /**
   * Called once per choice, even if the text is marked in several places. It then receives the
   * last of those spans, so the caller has to match the others by `original`.
   */
  onReject: (span: PseudonymSpan) => void;
  /** Sets the focus after the menu has closed. */
  takeFocus: () => void;
}

/** Shows how many details are marked. Its menu lets people correct them without a mouse. */
export function MarksNote({ spans, labels, typeLabel, onReject, takeFocus }: MarksNoteProps) {
  const values = [...new Map(spans.map((span) => [span.original, span])).values()];
  // Counts marks, not distinct texts: three marks of which two share a text give "3 details
  // replaced" above two items.
  const text = spans.length === 1 ? labels.one : labels.many.replace('{n}', String(spans.length));
  return (
    <Menu
      side="top"
      takeFocus={takeFocus}
      trigger={
        <button type="button" className="bw-marks-note">
          <Icon name="shield" size={14} />
          <span>{text}</span>
        </button>
      }
    >
      <MenuLabel>{labels.about}</MenuLabel>
      {values.map((span) => (
        <MenuItem key={span.original} sub={typeLabel(span.type)} onSelect={() => onReject(span)}>
          {span.original}
        </MenuItem>
      ))}
    </Menu>
  );
}
