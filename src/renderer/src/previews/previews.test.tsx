// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, renderHook, screen } from '@testing-library/react';
import { ToastHost } from 'bolm-ui/toast';
import { afterEach, expect, test, vi } from 'vitest';
import type { ApiClient } from '@/lib/api/api-client';
import { ApiError } from '@/lib/api/api-error';
import { openMainView } from '@/store/panels';
import { setApi } from '@/store/state';
import { isRestartAsked, requestPreviewRestart, setPreviewRestartAsked } from './preview-actions';
import { type KnownPreview, previewState } from './preview-rules';
import { ShareMenu } from './share-menu';
import { readPreviewShot, storePreviewShot } from './shots';
import { useLargeView } from './use-large-view';
import { usePreview } from './use-preview';
import { usePreviewActions } from './use-preview-actions';

afterEach(cleanup);

/**
 * `act` applies the React updates that the event causes before it returns, so an expectation can
 * follow directly.
 */
const announce = (type: string, data: object) =>
  act(() => void window.dispatchEvent(new CustomEvent('bolm-preview', { detail: { type, data } })));

// The rows fix the order of the checks. A requested restart outranks a stop reason (row 2) but not
// `live` or `deleted` (rows 1 and 6). Rows 3 and 4 both have a detail, and the stop reason in row
// 4 turns `err` into `stop`.
test.each<[Partial<KnownPreview>, boolean, string]>([
  [{ status: 'live' }, true, 'live'],
  [{ status: 'stopped', stop_reason: 'idle' }, true, 'start'],
  [{ status: 'stopped', status_detail: 'EADDRINUSE' }, false, 'err'],
  [{ status: 'stopped', status_detail: 'x', stop_reason: 'agent' }, false, 'stop'],
  [{ status: 'archived' }, false, 'stop'],
  [{ status: 'deleted' }, true, 'gone'],
])('the state of %j, with a restart requested: %s, is %s', (preview, asked, state) => {
  expect(previewState({ id: 'p', ...preview }, asked)).toBe(state);
});

test('an event updates a preview, and a slower response doesn’t undo the update', async () => {
  // Replaced by the promise's `resolve` once the hook calls `getPreview`, so the test decides when
  // the response arrives.
  let answer = (_: object) => {};
  setApi({ getPreview: () => new Promise((resolve) => (answer = resolve)) } as unknown as ApiClient);
  const given = { id: 'p', title: 'Seite', status: 'live' } as const;
  const { result } = renderHook(() => usePreview('p', given));
  // An event for another id must leave this preview alone; the title `Seite` expected below proves
  // it.
  announce('preview.updated', { id: 'other', title: 'Andere' });
  announce('preview.updated', { id: 'p', status: 'stopped', stop_reason: 'agent' });
  expect(result.current).toMatchObject({ s: 'stop', p: { title: 'Seite' } });
  // The late response still says `live`. The newer status from the event has to win, while the
  // `url`, which the event didn't carry, is taken over.
  await act(async () => answer({ ...given, url: 'https://p.example/' }));
  expect(result.current).toMatchObject({ s: 'stop', p: { url: 'https://p.example/' } });
  announce('preview.deleted', { id: 'p' });
  expect(result.current.s).toBe('gone');
});

test('a preview that the service no longer has is shown as deleted; after other failures nothing changes', async () => {
  // The two failures are used up in order: the first load gets the 500, the later `refresh` the
  // 404.
  const getPreview = vi.fn().mockRejectedValueOnce(new ApiError(500, 'Kaputt'));
  getPreview.mockRejectedValueOnce(new ApiError(404, ''));
  setApi({ getPreview } as unknown as ApiClient);
  const { result } = renderHook(() => usePreview('q', { id: 'q', status: 'live' }));
  // An empty async `act` gives the rejected request time to settle before the state is read.
  await act(async () => {});
  expect(result.current.s).toBe('live');
  // Focus right after a load must not cause another request; one would also use up the 404 meant
  // for `refresh`.
  act(() => void window.dispatchEvent(new Event('focus')));
  expect(getPreview).toHaveBeenCalledTimes(1);
  await act(() => result.current.refresh());
  expect(result.current.s).toBe('gone');
});

test('the status in an old message doesn’t end a preview’s restart', async () => {
  // The request for a restart exists before the hook mounts, as when a message is drawn again
  // later.
  setPreviewRestartAsked('s', true);
  // The service says `stopped` without a detail, so the state is `start` as long as the restart
  // counts as asked. Had the `live` from the message ended the restart, the state would be `stop`.
  const getPreview = vi.fn().mockResolvedValueOnce({ id: 's', status: 'stopped' });
  setApi({ getPreview } as unknown as ApiClient);
  const { result } = renderHook(() => usePreview('s', { id: 's', status: 'live' }));
  await act(async () => {});
  expect(result.current.s).toBe('start');
  // Unlike the status given to the hook, a `live` that arrives as an event does end the restart.
  announce('preview.updated', { id: 's', status: 'live' });
  expect(isRestartAsked('s')).toBe(false);
});

test('a restart is pending until the service reports why it failed', async () => {
  // With `restored: false` the preview isn't back yet, so the request has to stay pending.
  setApi({ restartPreview: async () => ({ restored: false }) } as unknown as ApiClient);
  await requestPreviewRestart('f');
  // This event has no status and so says nothing about the restart; only the one with `stopped`
  // and a detail ends it.
  announce('preview.updated', { id: 'f', title: 'Neu' });
  expect(isRestartAsked('f')).toBe(true);
  announce('preview.updated', { id: 'f', status: 'stopped', status_detail: 'EADDRINUSE' });
  expect(isRestartAsked('f')).toBe(false);
});

const shared = { id: 'r', status: 'live' as const };

/**
 * Joins the loaded preview, its actions, the menu and the toasts, so that one click can be
 * followed from the request to what the person sees.
 */
function Page() {
  const view = usePreview('r', shared);
  const { share: make } = usePreviewActions('r', view);
  const nothing = () => {};
  return (
    <>
      <button type="button" onClick={() => void make('1h')}>
        Los
      </button>
      <ShareMenu
        shares={view.live?.shares ?? []}
        disabled={false}
        onShare={nothing}
        onCopy={nothing}
        onRevoke={nothing}
      />
      <ToastHost />
    </>
  );
}

test('a share link that could not be copied is not reported as copied, and stays in the menu', async () => {
  // Expires a minute from now, so the link is still valid while the test runs.
  const share = {
    id: 's',
    url: 'https://p.example/s',
    expires_at: new Date(Date.now() + 60_000).toISOString(),
  };
  // The first load has no links, and every later one has the new link, as the refresh after
  // sharing would find it.
  const getPreview = vi
    .fn()
    .mockResolvedValueOnce(shared)
    .mockResolvedValue({ ...shared, shares: [share] });
  setApi({ getPreview, sharePreview: async () => share } as unknown as ApiClient);
  // Makes the copy fail although the link itself was created.
  vi.spyOn(navigator.clipboard, 'writeText').mockRejectedValue(new Error('denied'));
  render(<Page />);
  await act(async () => {});
  fireEvent.click(screen.getByText('Los'));
  await screen.findByText('Kopieren fehlgeschlagen');
  expect(screen.queryByText('Teilen-Link kopiert')).toBeNull();
  fireEvent.keyDown(screen.getByRole('button', { name: 'Mehr zur Preview' }), { key: 'Enter' });
  await screen.findByRole('menuitem', { name: /^Gilt bis/ });
});

test('only the last 40 pictures are stored', () => {
  // A key without the picture prefix must survive the clean-up.
  localStorage.setItem('other', '1');
  // Stores `p0` to `p44`, five more than are kept, so the limit has to take effect several times.
  for (let n = 0; n < 45; n += 1) storePreviewShot(`p${n}`, 'data:image/jpeg;base64,');
  expect(Object.keys(localStorage).filter((key) => key.startsWith('bolm.previewShot.'))).toHaveLength(40);
  expect(readPreviewShot('p44')?.data).toBe('data:image/jpeg;base64,');
  expect(localStorage.getItem('other')).toBe('1');
});

test('a large preview becomes small when another view opens', () => {
  const panel = { current: document.createElement('section') };
  // The hook works on the panel's parent and makes that parent's siblings inert, so the panel
  // needs a wrapper inside the body.
  document.body.appendChild(document.createElement('div')).append(panel.current);
  const { result: shown } = renderHook(() => useLargeView(panel));
  act(() => shown.current.setLarge(true));
  expect(shown.current.large).toBe(true);
  // The hook notices this through its store subscription, not through a call to `setLarge`.
  act(() => openMainView('board'));
  expect(shown.current.large).toBe(false);
});
