// @vitest-environment happy-dom

import { expect, test } from 'vitest';
import { ignoreUnintendedInput } from './ignore-unintended-input';

test('a double click, a held Enter and the keys of an input method don’t trigger unintended actions', () => {
  ignoreUnintendedInput();
  document.body.innerHTML = '<button data-variant="primary">Next</button><textarea></textarea>';
  const [button, text] = document.body.children as unknown as HTMLElement[];
  const pressed: (string | null)[] = [];
  button!.addEventListener('click', () => {
    pressed.push(button!.textContent);
    if (pressed.length === 2) button!.textContent = 'Create';
  });
  for (const detail of [1, 2, 3, 4, 1])
    button!.dispatchEvent(new MouseEvent('click', { detail, bubbles: true }));
  expect(pressed).toEqual(['Next', 'Next', 'Create']);

  // The button that sends a message becomes the one that stops the agent.
  const send = text!.insertAdjacentElement('afterend', document.createElement('button'))!;
  const done: (string | null)[] = [];
  send.ariaLabel = 'Send';
  send.addEventListener('click', () => {
    done.push(send.ariaLabel);
    send.ariaLabel = 'Stop Ada';
    send.setAttribute('data-mode', 'stop');
  });
  for (const detail of [1, 2, 1]) send.dispatchEvent(new MouseEvent('click', { detail, bubbles: true }));
  expect(done).toEqual(['Send', 'Stop Ada']);

  // If the first click removes the button, the second one must not select a word of the text below or move the focus.
  const down = (target: Element, detail: number) =>
    target.dispatchEvent(new MouseEvent('mousedown', { detail, bubbles: true, cancelable: true }));
  const doubleClick = (first: Element, second: Element) => [down(first, 1), down(second, 2)];
  expect([doubleClick(button!, text!), doubleClick(button!, button!), doubleClick(text!, text!)]).toEqual([
    [true, false],
    [true, true],
    [true, true],
  ]);

  const press = (target: HTMLElement, repeat: boolean) =>
    target.dispatchEvent(
      new KeyboardEvent('keydown', { key: 'Enter', repeat, bubbles: true, cancelable: true }),
    );
  expect([press(button!, false), press(button!, true)]).toEqual([true, false]);
  // An Enter that began on another element doesn't send the draft in this one.
  expect([press(text!, true), press(text!, false)]).toEqual([false, false]);
  text!.dispatchEvent(new InputEvent('input', { bubbles: true }));
  expect([press(text!, false), press(text!, true)]).toEqual([true, true]);

  // When a card in a message disappears, the focus jumps to the composer. After a dialog, people expect that.
  const enterAfter = (place: string) => {
    text!.insertAdjacentHTML('afterend', `<div ${place}><button></button></div>`);
    const gone = text!.nextElementSibling!;
    gone.querySelector('button')!.focus();
    // The button loses the focus when its request begins, and disappears when it ends.
    gone.querySelector('button')!.blur();
    gone.remove();
    text!.focus();
    return press(text!, false);
  };
  expect([enterAfter('role="dialog"'), enterAfter('class="msg"')]).toEqual([true, false]);

  // Keys that end a composition belong to the input method. They must not send a text or close a dialog.
  const heard: string[] = [];
  text!.addEventListener('keydown', ({ key }) => heard.push(key));
  for (const isComposing of [true, false])
    for (const key of ['Enter', 'Escape', 'n'])
      text!.dispatchEvent(new KeyboardEvent('keydown', { key, isComposing, bubbles: true }));
  expect(heard).toEqual(['n', 'Enter', 'Escape', 'n']);
});
