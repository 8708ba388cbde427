// @vitest-environment happy-dom
import { act, cleanup, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { INITIAL_APP_STATE, setState } from '@/store/state';
import { at, channel } from '@/store/testing/service';
import { message, openWorkspace } from '@/store/testing/workspace';
import { LabeledMessages } from './labeled-messages';
import { ThreadsPage } from './threads-page';

// Unmounts the page after each test. Otherwise the queries on `screen` would also find what an
// earlier test rendered.
afterEach(cleanup);

test('threads and failed runs show the current name of their channel', () => {
  const root = message();
  const place = { root, channel: channel('general') };
  const thread = {
    ...place,
    last_reply: null,
    last_reply_at: at(2),
    reply_count: 1,
    unread_count: 0,
    last_read_at: null,
  };
  // The run shares its root and channel with the thread, so both must show the same place.
  const failed = { ...place, run_id: 'r', agent_id: 'a-1', failed_at: at(1) };
  openWorkspace(
    {},
    {
      threadList: { ...INITIAL_APP_STATE.threadList, loaded: true, items: [thread] },
      runErrors: { items: [failed], total: 1, loaded: true, missing: false },
    },
  );
  render(<ThreadsPage />);
  // One match comes from the thread's row, the other from the failed run.
  expect(screen.getAllByText(/#general/)).toHaveLength(2);
  // Only the store's channel is renamed. The thread and the run still carry the old name, so both
  // must look up the current one.
  act(() => setState({ channels: [channel('general', { name: 'werkstatt' })] }));
  expect(screen.getAllByText(/#werkstatt/)).toHaveLength(2);
  expect(screen.queryByText(/#general/)).toBeNull();
});

test('a search in labelled messages loads older ones until it finds a match', async () => {
  // Reports the end of the list as visible whenever it is observed, so pages load without any
  // scrolling.
  vi.stubGlobal(
    'IntersectionObserver',
    class {
      constructor(readonly report: (entries: object[]) => void) {}
      observe() {
        // Reports after `observe` has returned, as a real observer does.
        queueMicrotask(() => this.report([{ isIntersecting: true }]));
      }
      disconnect() {}
    },
  );
  // Only the last page contains the query, so two pages without a match must be passed first.
  const pages = ['Das Regal steht.', 'Das Holz ist da.', 'Das Sägewerk hat zu.'];
  const listLabeled = async () => {
    await new Promise((answered) => setTimeout(answered, 5));
    // `shift` must run before `pages.length` is read below: the three answers leave 2, 1 and 0
    // pages, so only the last one ends the loading.
    const found = message({ content: pages.shift() });
    const messages = [{ message: found, channel: channel('general') }];
    return { label: 'Holz', messages, has_more: pages.length > 0 };
  };
  openWorkspace({ listLabeled });
  // The query is in lower case, as `messageMatches` expects, while the message has a capital
  // letter.
  render(<LabeledMessages labels={['Holz']} query="sägewerk" placeOf={() => '#general'} />);
  await screen.findByText('Das Sägewerk hat zu.');
  vi.unstubAllGlobals();
});
