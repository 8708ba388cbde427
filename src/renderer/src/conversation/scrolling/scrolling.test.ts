/*
 * Checks scroll decisions without a DOM: `ScrollFollow` gets plain numbers and a clock that the
 * tests set by hand, and the follow state is passed from call to call. Steps within a test build
 * on each other, because `onScroll` notes each position as the base for the next.
 */
import { expect, test } from 'vitest';
import { followItems, followScroll, startFollow } from './follow-state';
import { ScrollFollow } from './scroll-follow';

/**
 * With the default height, the end is at 600: 1000 - 600 - 400 = 0.
 */
const at = (top: number, height = 1000) => ({ top, height, viewport: 400 });

test('a list at its end stays there when its content changes, unless the person is using it', () => {
  let now = 0;
  const follow = new ScrollFollow(() => now);
  follow.pinned(600, 1000);
  expect(follow.onScroll(true, at(600))).toEqual({ distance: 0, pin: false });
  // The content grew by 100 px below an unmoved position, so the list must be pinned again.
  expect(follow.onScroll(true, at(600, 1100))).toEqual({ distance: 0, pin: true });
  expect(follow.onResize(true, at(600, 1100))).toBe(true);
  // Rows that turn out shorter than estimated move the list up without any scrolling.
  expect(follow.onScroll(true, at(300, 900))).toEqual({ distance: 0, pin: true });
  // At an unchanged height, moving up 10 px counts as the person's scrolling, even without a
  // gesture.
  expect(follow.onScroll(true, at(290, 900))).toEqual({ distance: 210, pin: false });

  follow.pinned(500, 900);
  follow.gesture();
  // An answer that arrives right after a click doesn't move the list yet.
  expect(follow.onScroll(true, at(500, 1100))).toEqual({ distance: 0, pin: false });
  expect(follow.onResize(true, at(500, 1100))).toBe(false);
  // The height changed too, so only the running gesture makes these 50 px the person's.
  expect(follow.onScroll(true, at(450, 1150))).toEqual({ distance: 300, pin: false });
  // The gesture ends at exactly 400 ms. A drag has no such limit.
  now = 400;
  expect(follow.onResize(true, at(500, 1100))).toBe(true);
  follow.drag(true);
  now = 9999;
  expect(follow.onResize(true, at(500, 1100))).toBe(false);
});

test('a smooth jump is not corrected until it arrives or the person scrolls', () => {
  let now = 0;
  const follow = new ScrollFollow(() => now);
  follow.smooth(900);
  expect(follow.onScroll(true, at(100))).toBeUndefined();
  expect(follow.onResize(true, at(100))).toBe(false);
  // 2 px before the end is within the tolerance, so the jump has arrived.
  expect(follow.onScroll(true, at(598))).toEqual({ distance: 0, pin: false });
  expect(follow.smoothing()).toBe(false);
  follow.smooth(900);
  follow.gesture();
  expect(follow.onScroll(true, at(100))).toEqual({ distance: 500, pin: false });
  now = 500;
  follow.smooth(900);
  now = 1400;
  expect(follow.smoothing()).toBe(false);
});

const items = (...ids: string[]) => ids.map((id) => ({ id, mine: id.startsWith('me') }));

test('new messages from others are counted until the person scrolls to the end', () => {
  let state = followItems(startFollow('1'), items('1', '2'), false);
  expect(state).toMatchObject({ unread: 0, visible: false, lastId: '2' });
  state = followScroll(state, 100, 400, false);
  expect(state.visible).toBe(false);
  // Only 3 and 5 count as unread.
  state = followItems(state, items('1', '2', '3', 'me-4', '5'), false);
  expect(state).toMatchObject({ unread: 2, visible: true });
  // The same object must come back, since `useStickyScroll` skips the update then.
  expect(followItems(state, items('1', '2', '3', 'me-4', '5'), false)).toBe(state);
  expect(followScroll(state, 15, 400, false)).toMatchObject({ unread: 0, visible: false, atEnd: true });
  expect(followScroll(state, 0, 400, true)).toMatchObject({ visible: true });
});

test('loading a newer page does not count its messages as new', () => {
  let state = followScroll(startFollow('1'), 300, 400, true);
  state = followItems(state, items('1', '2', '3'), true);
  expect(state).toMatchObject({ unread: 0, visible: true });
  // The last of the newer pages has loaded.
  state = followItems(state, items('1', '2', '3', '4'), false);
  expect(state.unread).toBe(0);
  state = followItems(state, items('1', '2', '3', '4', '5'), false);
  expect(state.unread).toBe(1);
  // After a disconnect, the number of new messages is unknown.
  expect(followItems(state, items('1', '2', '3', '4', '5'), true)).toMatchObject({
    unread: 0,
    visible: true,
  });
});
