/*
 * Replays Electron input events on a Playwright page. Events with a key code go to the keyboard,
 * and the others to the mouse, with names translated between the two libraries.
 */
import type { Page } from 'playwright-core';
import type { Electron } from './face';

type InputEvent = Electron.MouseInputEvent | Electron.MouseWheelInputEvent | Electron.KeyboardInputEvent;

const keyNames: Record<string, string> = {
  esc: 'Escape',
  return: 'Enter',
  space: ' ',
  plus: '+',
  up: 'ArrowUp',
  down: 'ArrowDown',
  left: 'ArrowLeft',
  right: 'ArrowRight',
};
const modifierNames: Record<string, string> = {
  control: 'Control',
  ctrl: 'Control',
  shift: 'Shift',
  alt: 'Alt',
  meta: 'Meta',
  cmd: 'Meta',
  command: 'Meta',
};

/** Simulates an input event that the application sends to its own page. */
export async function playInput(page: Page, event: InputEvent): Promise<void> {
  const { keyboard, mouse } = page;
  if ('keyCode' in event) {
    if (event.type === 'char') return keyboard.insertText(event.keyCode);
    // Modifier names missing from the table are dropped.
    const held = (event.modifiers ?? []).flatMap((name) => modifierNames[name] ?? []);
    const named = keyNames[event.keyCode.toLowerCase()] ?? event.keyCode;
    // The application may name a letter key in upper case. Without Shift, the key still types the lower-case letter.
    const key = named.length === 1 && !held.includes('Shift') ? named.toLowerCase() : named;
    // Modifiers are pressed around this single event and released again, so they don't leak into
    // the next one. A key pressed by `keyDown` stays down until its own `keyUp`.
    for (const modifier of held) await keyboard.down(modifier);
    await (event.type === 'keyUp' ? keyboard.up(key) : keyboard.down(key));
    for (const modifier of held) await keyboard.up(modifier);
    return;
  }
  if (event.type === 'mouseWheel') {
    const { deltaX = 0, deltaY = 0 } = event as Electron.MouseWheelInputEvent;
    // The two libraries count scrolling in opposite directions: a `deltaY` of 120 is sent as -120.
    return mouse.wheel(-deltaX, -deltaY);
  }
  const { x, y, button = 'left' } = event as Electron.MouseInputEvent;
  // Playwright presses buttons at the current pointer position, so the move must come first.
  await mouse.move(x, y);
  if (event.type === 'mouseDown') await mouse.down({ button });
  else if (event.type === 'mouseUp') await mouse.up({ button });
}
