// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, renderHook, screen } from '@testing-library/react';
import { createPortal } from 'react-dom';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { setState } from '@/store/state';
import { AreaHeader } from './area-header';
import { parseAreaPanelKey } from './area-panel';
import { AreaRow } from './area-row';
import { AreaEmptyState, ErrorFull } from './area-states';
import { LoadMore } from './load-more';
import { useUndoToast } from './use-undo-toast';

// The toasts and the delayed announcement run on timers, which the tests advance by hand.
beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

// Only the first colon separates the two parts, so the id may contain colons itself. A key without
// a colon is all area and gets an empty id.
test.each([
  ['modules:mcp:abc', 'modules', 'mcp:abc'],
  ['board', 'board', ''],
])('splits the panel key %s into area and id', (key, area, id) => {
  expect(parseAreaPanelKey(key)).toEqual({ area, id });
});

test('a toast that replaces another stays for its full time, and a double click undoes once', () => {
  const undone: string[] = [];
  const { result } = renderHook(useUndoToast);
  // The hook returns its view instead of rendering it, so the view is rendered separately here.
  // Each change of the hook's state needs a `rerender` with the new view before the document shows
  // it.
  const { rerender } = render(result.current[0]);
  const show = (text: string) => {
    act(() => result.current[1](text, () => undone.push(text)));
    rerender(result.current[0]);
  };
  show('first');
  act(() => vi.advanceTimersByTime(3000));
  show('second');
  // The first toast would have ended at 5000 ms, but 7999 ms have passed by now. The second began
  // at 3000 ms and has 1 ms left, so its button must still be there.
  act(() => vi.advanceTimersByTime(4999));
  const button = screen.getByRole('button');
  // Both clicks share one `act`, so the button isn't removed between them. The second one reaches
  // the same handler, which has to notice that the toast's id is no longer the current one.
  act(() => {
    button.click();
    button.click();
  });
  rerender(result.current[0]);
  expect(undone).toEqual(['second']);
  expect(screen.queryByRole('status')).toBeNull();
});

test('a toast stays while its button has the focus, and for its full time afterwards', () => {
  const { result } = renderHook(useUndoToast);
  const { rerender } = render(result.current[0]);
  const isShownAfter = (ms: number) => {
    act(() => vi.advanceTimersByTime(ms));
    rerender(result.current[0]);
    return screen.queryByRole('status') !== null;
  };
  act(() => result.current[1]('Deleted', () => {}));
  expect(isShownAfter(4000)).toBe(true);
  act(() => screen.getByRole('button').focus());
  expect(isShownAfter(60_000)).toBe(true);
  act(() => screen.getByRole('button').blur());
  // The 4000 ms before the focus don't count: the timer starts again at 5000 ms on blur, so the
  // toast outlasts 4999 ms and ends with the next one.
  expect(isShownAfter(4999)).toBe(true);
  expect(isShownAfter(1)).toBe(false);
});

test.each([
  [0, 1],
  [502, 1],
  [503, 1],
  [504, 1],
  [500, 0],
])('a page that failed with status %i reloads %i times when the connection returns', (status, times) => {
  const retry = vi.fn();
  setState({ conn: 'offline' });
  render(<ErrorFull text="Nothing came." cause={{ status }} onRetry={retry} />);
  // Connecting alone must not retry. Only the change to `live` does, and only for the statuses
  // that the table expects to reload.
  act(() => setState({ conn: 'connecting' }));
  expect(retry).not.toHaveBeenCalled();
  act(() => setState({ conn: 'live' }));
  expect(retry).toHaveBeenCalledTimes(times);
});

test('a click on a control in a row doesn’t open the row', () => {
  const opened = vi.fn();
  const deleted = vi.fn();
  const remove = (
    <button type="button" onClick={deleted}>
      Löschen
    </button>
  );
  render(<AreaRow title="Angebot" hover={remove} onOpen={opened} />);
  fireEvent.click(screen.getByRole('button', { name: 'Löschen' }));
  expect([opened.mock.calls.length, deleted.mock.calls.length]).toEqual([0, 1]);
  // The title isn't a control, so this click opens the row through the handler of the surrounding
  // element. The next click hits the row's own button, which that handler ignores as a control, so
  // each click opens the row exactly once.
  fireEvent.click(screen.getByText('Angebot'));
  fireEvent.click(screen.getByRole('button', { name: 'Angebot' }));
  expect(opened).toHaveBeenCalledTimes(2);
});

test('a click in the menu of a row doesn’t open the row', () => {
  const opened = vi.fn();
  // React passes events from a portal to its parents in the component tree, so the row's click
  // handler does run. It must reject the click because the target isn't inside the row's element.
  const menu = createPortal(<button type="button">Löschen</button>, document.body);
  render(<AreaRow title="Angebot" hover={menu} onOpen={opened} />);
  fireEvent.click(screen.getByRole('button', { name: 'Löschen' }));
  expect(opened).not.toHaveBeenCalled();
});

test('the find shortcut focuses the search field unless a dialog is open', () => {
  render(<AreaHeader title="Dateien" search={{ value: '', placeholder: 'Suchen', onChange: () => {} }} />);
  const press = (more = {}) => fireEvent.keyDown(window, { key: 'F', ctrlKey: true, ...more });
  const field = screen.getByRole('textbox');
  // With Shift the shortcut must do nothing. The assertion after the next press covers this one
  // too, since the field would have kept the focus.
  press({ shiftKey: true });
  const dialog = document.body.appendChild(document.createElement('div'));
  dialog.setAttribute('role', 'dialog');
  press();
  expect(document.activeElement).not.toBe(field);
  dialog.remove();
  press();
  expect(document.activeElement).toBe(field);
});

test('only the last of several reported changes decides whether a list loads more', () => {
  // Receives the callback of the observer that `LoadMore` creates, so that the test can report
  // changes without any layout.
  let report = (_entries: { isIntersecting: boolean }[]) => {};
  vi.stubGlobal(
    'IntersectionObserver',
    class {
      constructor(callback: typeof report) {
        report = callback;
      }
      observe() {}
      disconnect() {}
    },
  );
  const onReach = vi.fn();
  render(<LoadMore ready onReach={onReach} />);
  report([{ isIntersecting: true }, { isIntersecting: false }]);
  expect(onReach).not.toHaveBeenCalled();
  report([{ isIntersecting: false }, { isIntersecting: true }]);
  expect(onReach).toHaveBeenCalledOnce();
  vi.unstubAllGlobals();
});

test('screen readers announce an empty search result once the person stops typing', () => {
  const heard: string[] = [];
  document.ariaNotify = (text) => void heard.push(text);
  const searched = (value: string) => (
    <>
      <AreaHeader title="Files" search={{ value, placeholder: 'Search', onChange: () => {} }} />
      {value && <AreaEmptyState title="No results" text={`Nothing for ${value}`} />}
    </>
  );
  const { rerender } = render(searched(''));
  screen.getByRole('textbox').focus();
  // The second text replaces the first before 600 ms have passed, which cancels its timer. Only
  // the words for "xy" are heard, although 1000 ms go by.
  rerender(searched('x'));
  rerender(searched('xy'));
  act(() => vi.advanceTimersByTime(1000));
  expect(heard).toEqual(['No results. Nothing for xy']);
  delete document.ariaNotify;
});
