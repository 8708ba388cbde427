import { layerOf } from 'bolm-ui/open-layer';

const FIELD = 'textarea,input';

/**
 * The browser keeps one history of edits for the whole page. Undo and redo stay in the field where the person is, or
 * was last: anywhere else they would change a text that nobody looks at, and take the cursor there.
 */
export function keepUndoOwn(): void {
  let own: Element | null = null;
  window.addEventListener(
    'focusin',
    ({ target }) => {
      if (target instanceof Element && (target.matches(FIELD) || layerOf(target))) own = target;
    },
    true,
  );
  window.addEventListener(
    'beforeinput',
    (event) => {
      if (event.inputType.startsWith('history') && event.target !== own) event.preventDefault();
    },
    true,
  );
}
