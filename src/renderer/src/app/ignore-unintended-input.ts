const MANY_LINES = 'textarea,[contenteditable]:not([contenteditable=false])';
/** The keys that select, accept or cancel text that is still being composed, such as an accent or Pinyin. */
const COMPOSE = /^(?:Enter|Escape|Tab|Arrow)/;
/** The time within which a second Enter counts as the repetition of the first. */
const TWICE_MS = 700;
const DECIDES = '[data-variant=primary],[data-variant=danger],[data-mode=stop]';

const controlAt = (target: Element) => target.closest('button,a,[role^=menuitem],[role=option]');

const labelOf = (target: Element): string | null => {
  const pressed = controlAt(target);
  return pressed && (pressed.ariaLabel ?? pressed.textContent);
};

/**
 * Ignores clicks and key presses that the person doesn't intend. Holding down Enter would run through all steps of a
 * dialog. The second click of a double click would activate a button that has only just appeared, or select a word
 * there. A second Enter would send the draft of a field that has only just got the focus.
 */
export function ignoreUnintendedInput(): void {
  const drop = (event: Event) => {
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  /** The last press of Enter, or a control that disappeared before it. Cleared when the person does anything else. */
  let entered: { target: EventTarget | null; at: number } | null = null;
  window.addEventListener(
    'keydown',
    (event) => {
      if (event.isComposing && COMPOSE.test(event.key)) return event.stopImmediatePropagation();
      const { key, target, timeStamp: at } = event;
      const again = entered && at - entered.at < TWICE_MS ? entered.target : target;
      entered = key === 'Enter' ? { target: again, at } : null;
      const inText = target instanceof Element && target.closest(MANY_LINES) !== null;
      if (key === 'Enter' && (inText ? again !== target : event.repeat)) drop(event);
    },
    true,
  );
  /** The control in a message that had the focus last, until another element gets it. */
  let lost: Element | null = null;
  window.addEventListener(
    'focusout',
    ({ target, relatedTarget }) => {
      lost = !relatedTarget && target instanceof Element && target.closest('.msg') ? target : null;
    },
    true,
  );
  // When a card disappears, the focus jumps to the composer, where an Enter meant for the card would send the draft.
  window.addEventListener(
    'focusin',
    ({ timeStamp: at }) => {
      if (lost?.isConnected === false) entered = { target: lost, at };
      lost = null;
    },
    true,
  );
  for (const other of ['input', 'paste', 'mousedown'])
    window.addEventListener(other, () => (entered = lost = null), true);
  let control: Element | null = null;
  window.addEventListener(
    'mousedown',
    (event) => {
      if (!(event.target instanceof Element)) return;
      if (event.detail < 2) control = controlAt(event.target);
      else if (control && !control.contains(event.target)) event.preventDefault();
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
