import type { ChangeEvent, CompositionEvent } from 'react';

/**
 * Returns the handlers of a text field that corrects what is typed, such as capital letters. They correct the field
 * themselves, because the caret would jump to the end if React replaced the typed text.
 */
export function correctTyping(correct: (typed: string) => string, onText: (text: string) => void) {
  const correctField = (field: HTMLInputElement) => {
    const caret = correct(field.value.slice(0, field.selectionStart ?? undefined)).length;
    field.value = correct(field.value);
    field.setSelectionRange(caret, caret);
    onText(field.value);
  };
  return {
    onChange: ({ currentTarget, nativeEvent }: ChangeEvent<HTMLInputElement>) => {
      // Correcting letters that are still being composed by an input method would garble them.
      if ((nativeEvent as InputEvent).isComposing) onText(currentTarget.value);
      else correctField(currentTarget);
    },
    onCompositionEnd: ({ currentTarget }: CompositionEvent<HTMLInputElement>) => correctField(currentTarget),
  };
}
