// @vitest-environment happy-dom
import { focusAgain } from 'bolm-ui/return-focus';
import { expect, test, vi } from 'vitest';
import { watchWriting } from '@/lib/writing';
import { keepFocus } from './keep-focus';

// keepFocus looks every 100 ms and waits up to five times for a layer that has left the page. At
// 300 ms the body therefore still has the focus; the sixth look, at 600 ms, passes it on.
test('if a closed dialog doesn’t return the focus in time, the current item of the sidebar gets it', () => {
  vi.useFakeTimers();
  document.body.innerHTML =
    '<nav class="sidebar"><a href="#" aria-current="page"></a></nav><div role="dialog"><button></button></div>';
  const end = keepFocus();
  const button = document.querySelector('button')!;
  button.focus();
  // The blur has to come before the removal, because keepFocus reads the surroundings of the
  // button at focusout, while it is still inside the dialog.
  button.blur();
  document.querySelector('[role=dialog]')!.remove();
  vi.advanceTimersByTime(300);
  expect(document.activeElement).toBe(document.body);
  vi.advanceTimersByTime(1000);
  expect(document.activeElement).toBe(document.querySelector('a'));
  end();
  vi.useRealTimers();
});

test.each([
  ['nothing gets the focus in the middle of a word', [], 'BODY'],
  ['the composer gets the focus after Enter', ['Enter'], 'TEXTAREA'],
])('when a field is removed, %s', (_, keys, next) => {
  vi.useFakeTimers();
  document.body.innerHTML =
    '<main><form><input></form><div data-tour="composer"><textarea></textarea></div></main>';
  // watchWriting has to listen before the input event below, since whether the field is in use is
  // asked at its blur. Enter ends that use, which is why the two cases differ.
  const ends = [keepFocus(), watchWriting()];
  const field = document.querySelector('input')!;
  field.focus();
  field.dispatchEvent(new InputEvent('input', { bubbles: true }));
  for (const key of keys) field.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }));
  field.blur();
  field.remove();
  vi.advanceTimersByTime(2000);
  expect(document.activeElement?.tagName).toBe(next);
  for (const end of ends) end();
  vi.useRealTimers();
});

test.each([
  ['the focus stays free if the person has selected text since', 'later', 'BODY'],
  ['the composer gets the focus if the text was selected before', 'before', 'TEXTAREA'],
])('when a button is removed after it has lost the focus, %s', (_, when, next) => {
  vi.useFakeTimers();
  document.body.innerHTML =
    '<main><button></button><p>A sentence</p><div data-tour="composer"><textarea></textarea></div></main>';
  const end = keepFocus();
  const mark = () => getSelection()!.selectAllChildren(document.querySelector('p')!);
  const button = document.querySelector('button')!;
  button.focus();
  // The selected text is remembered at blur. Marked before it, "A sentence" equals the remembered
  // text and the focus may move; marked after it, it differs from the remembered empty text and
  // the focus stays free.
  if (when === 'before') mark();
  button.blur();
  if (when === 'later') mark();
  button.remove();
  vi.advanceTimersByTime(1000);
  expect(document.activeElement?.tagName).toBe(next);
  end();
  // The tests share one document, so a selection left here could reach into the next one.
  getSelection()!.removeAllRanges();
  vi.useRealTimers();
});

// The button stands outside main and beside a second composer. The link next to it survives, which
// shows that the focus goes to the composer of the section and not to a neighbour.
test('when a button in a thread is removed, the thread’s own composer gets the focus', () => {
  vi.useFakeTimers();
  const composer = '<div class="composer"><textarea></textarea></div>';
  document.body.innerHTML = `
    <main class="chat" data-tour="composer">${composer}</main>
    <section class="chat"><p><button></button><a href="#"></a></p>${composer}</section>`;
  const end = keepFocus();
  const button = document.querySelector('button')!;
  button.focus();
  button.blur();
  button.remove();
  vi.advanceTimersByTime(1000);
  expect(document.activeElement).toBe(document.querySelector('section textarea'));
  end();
  vi.useRealTimers();
});

test.each([
  ['a switch', (button: HTMLElement) => button.dispatchEvent(new FocusEvent('focusout', { bubbles: true }))],
  ['the button of a closed menu', (button: HTMLElement) => focusAgain(button)()],
])('%s gets the focus back after its request, however long that takes', (_, lose) => {
  vi.useFakeTimers();
  document.body.innerHTML = '<main><button role="switch"></button><button role="switch"></button></main>';
  const end = keepFocus();
  const first = document.querySelector('button')!;
  first.focus();
  // This blur comes while the button is still enabled. For the switch, the focusout sent by lose
  // replaces the pending look with one that knows the button as disabled; otherwise it would count
  // as unchanged and get nothing back.
  first.blur();
  first.disabled = true;
  lose(first);
  // There is no limit to the waiting while a disabled control stays on the page: about 4000 looks
  // pass here. Once it is enabled, the next look is at most 100 ms away.
  vi.advanceTimersByTime(400_000);
  expect(document.activeElement).toBe(document.body);
  first.disabled = false;
  vi.advanceTimersByTime(100);
  expect(document.activeElement).toBe(first);
  end();
  vi.useRealTimers();
});
