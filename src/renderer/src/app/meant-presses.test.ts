// @vitest-environment happy-dom

import { expect, test } from 'vitest';
import { keepPressesMeant } from './meant-presses';

test('the second half of a double click and a held Enter press nothing that has just appeared', () => {
  keepPressesMeant();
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

  // Where messages are sent, agents are stopped a moment later.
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

  // What the first half put away leaves a text under the pointer: no word of it is marked, no focus lost.
  const down = (target: Element, detail: number) =>
    target.dispatchEvent(new MouseEvent('mousedown', { detail, bubbles: true, cancelable: true }));
  const halves = (first: Element, second: Element) => [down(first, 1), down(second, 2)];
  expect([halves(button!, text!), halves(button!, button!), halves(text!, text!)]).toEqual([
    [true, false],
    [true, true],
    [true, true],
  ]);

  const press = (target: HTMLElement, repeat: boolean) =>
    target.dispatchEvent(
      new KeyboardEvent('keydown', { key: 'Enter', repeat, bubbles: true, cancelable: true }),
    );
  expect([press(button!, false), press(button!, true)]).toEqual([true, false]);
  // Its draft isn't sent by an Enter that began elsewhere.
  expect([press(text!, true), press(text!, false)]).toEqual([false, false]);
  text!.dispatchEvent(new InputEvent('input', { bubbles: true }));
  expect([press(text!, false), press(text!, true)]).toEqual([true, true]);

  // What ends a composition is the input method's: no field sends by it, no dialog closes.
  const heard: string[] = [];
  text!.addEventListener('keydown', ({ key }) => heard.push(key));
  for (const isComposing of [true, false])
    for (const key of ['Enter', 'Escape', 'n'])
      text!.dispatchEvent(new KeyboardEvent('keydown', { key, isComposing, bubbles: true }));
  expect(heard).toEqual(['n', 'Enter', 'Escape', 'n']);
});
