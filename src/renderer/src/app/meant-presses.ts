const MANY_LINES = 'textarea,[contenteditable]:not([contenteditable=false])';
const DECIDES = '[data-variant=primary],[data-variant=danger],[data-mode=stop]';

const labelOf = (target: Element): string | null => {
  const pressed = target.closest('button,a,[role^=menuitem]');
  return pressed && (pressed.ariaLabel ?? pressed.textContent);
};

/**
 * One press decides one thing. Enter held down would run through all steps to the last; the second half of a
 * double click would press the button that the first has just put there. Neither was meant.
 */
export function keepPressesMeant(): void {
  const drop = (event: Event) => {
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  window.addEventListener(
    'keydown',
    (event) => {
      const inText = event.target instanceof Element && event.target.closest(MANY_LINES) !== null;
      if (event.key === 'Enter' && event.repeat && !inText) drop(event);
    },
    true,
  );
  let meant: string | null = null;
  window.addEventListener(
    'click',
    (event) => {
      if (!(event.target instanceof Element)) return;
      const label = labelOf(event.target);
      if (event.detail > 1 && event.target.closest(DECIDES) && label !== meant) drop(event);
      else meant = label;
    },
    true,
  );
}
