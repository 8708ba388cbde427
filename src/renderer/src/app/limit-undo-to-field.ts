import { layerOf } from 'bolm-ui/open-layer';

const FIELD = 'textarea,input';

/**
 * Limits undo and redo to the field that has the focus or had it last. The browser has one edit history for the whole
 * page, so they would otherwise change a text in another place and move the cursor there.
 */
export function limitUndoToField(): void {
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
