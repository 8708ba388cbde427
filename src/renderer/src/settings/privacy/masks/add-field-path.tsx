/*
 * Shows a button that turns into a small form for entering a field path by hand. The text is
 * trimmed and checked on each render, and the resulting problem both appears at the field and
 * blocks submitting. A valid path goes to `onAdd`, after which the form stays open and empty for
 * the next one.
 */
import { Button } from 'bolm-ui/button';
import { TextField } from 'bolm-ui/text-field';
import { useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { FIELD_PATH_PATTERN } from './masks';

interface AddCustomFieldPathProps {
  /** Paths that already have a row. */
  taken: readonly string[];
  onAdd: (path: string) => void;
}

export function AddCustomFieldPath({ taken, onAdd }: AddCustomFieldPathProps) {
  // Null until the field is first opened. Later, closing it returns the focus to the button.
  const [isOpen, setIsOpen] = useState<boolean | null>(null);
  const [text, setText] = useState('');
  const path = text.trim();
  const problem = () => {
    if (!path) return undefined;
    if (!FIELD_PATH_PATTERN.test(path)) return translate('fm.addCustomInvalid');
    // The comparison is exact, so `Email` can be added next to `email`.
    return taken.includes(path) ? translate('fm.addCustomExists') : undefined;
  };
  const error = problem();
  if (!isOpen) {
    return (
      <Button
        size="sm"
        variant="ghost"
        icon="plus"
        autoFocus={isOpen === false}
        onClick={() => setIsOpen(true)}
      >
        {translate('fm.addCustom')}
      </Button>
    );
  }
  return (
    <form
      className="mask-add"
      onSubmit={(event) => {
        event.preventDefault();
        // An empty field shows no error, so it needs its own check here.
        if (!path || error) return;
        onAdd(path);
        setText('');
      }}
    >
      <TextField
        label={translate('fm.addCustom')}
        quietLabel
        mono
        autoFocus
        data-escape="closes"
        spellCheck={false}
        placeholder={translate('fm.addCustomPlaceholder')}
        value={text}
        error={error}
        hint={translate('fm.addCustomHint')}
        onChange={(event) => setText(event.target.value)}
        onKeyDown={(event) => {
          if (event.key !== 'Escape') return;
          event.preventDefault();
          // Handlers of enclosing elements should not react to the same key press, since here it
          // closes only this form.
          event.stopPropagation();
          setText('');
          setIsOpen(false);
        }}
      />
      <Button type="submit" disabled={!path || error !== undefined}>
        {translate('fm.add')}
      </Button>
    </form>
  );
}
