/*
 * Keeps data-input on the root element in step with the last pointer press or unmodified
 * navigation key, and cancels drags over the window unless they bring something other than files
 * to an editable element.
 */
import { watchRestingPointer } from 'bolm-ui/resting-pointer';

const MOVES = /^(Tab|Arrow|Home|End|PageUp|PageDown)/;

const isTextForField = ({ target, dataTransfer }: DragEvent): boolean =>
  target instanceof Element && target.matches(':read-write') && !dataTransfer?.types.includes('Files');

/** Marks on the page whether the person uses the mouse or the keyboard. Also prevents dropped files from opening. */
export function watchInput(root = document.documentElement): void {
  watchRestingPointer(root);
  const mark = (kind: 'mouse' | 'keyboard') => {
    if (root.dataset.input !== kind) root.dataset.input = kind;
  };
  window.addEventListener('pointerdown', () => mark('mouse'), true);
  window.addEventListener(
    'keydown',
    (event) => {
      // Typing a letter or pressing Ctrl+Tab changes nothing, so after a click into a field the
      // mark stays at mouse.
      if (!event.metaKey && !event.ctrlKey && !event.altKey && MOVES.test(event.key)) mark('keyboard');
    },
    true,
  );
  for (const kind of ['dragover', 'drop'] as const) {
    window.addEventListener(kind, (event) => {
      if (!isTextForField(event)) event.preventDefault();
    });
  }
}
