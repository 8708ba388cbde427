/*
 * Measures how fast the store takes in live events for many channels, compared with copying by
 * hand, with Redux Toolkit and with the same store without the reading step. All sides apply the
 * same prepared list of events to equally filled lists, and these lists are built before the clock
 * starts. A last count, which isn't timed, shows how many unaffected messages got a new object.
 */
import { configureStore, createSlice, type PayloadAction } from '@reduxjs/toolkit';
import { readMessage } from '@/lib/readers/messages';
import type { Message } from '@/lib/records/messages';
import { insertMessage, replaceMessage } from '@/store/conversations/messages';
import { getState, setState } from '@/store/state';
import type { MessageList } from '@/store/types';
import { compare, timed } from './compare';

const CHANNELS = 50;
const MESSAGES = 200;
const EVENTS = 20_000;

type Lists = Record<string, MessageList>;
type Event = { isNew: boolean; message: Message };

const message = (channel: number, n: number, content = `Message ${n}`): Message => ({
  id: `m${channel}-${n}`,
  channel_id: `c${channel}`,
  author: { type: 'agent', id: 'a' },
  content,
  created_at: new Date(Date.UTC(2026, 0, 1) + n * 1000).toISOString(),
});

const filledLists = (): Lists =>
  Object.fromEntries(
    Array.from({ length: CHANNELS }, (_, channel) => [
      `c${channel}`,
      {
        items: Array.from({ length: MESSAGES }, (_, n) => message(channel, n)),
        loading: false,
        hasMore: true,
        error: null,
      },
    ]),
  );

/** Live events of busy agents: one in four adds a message, the others change one of the latest messages. */
const events: Event[] = Array.from({ length: EVENTS }, (_, n) => {
  // The events go round the channels, so 50 of them make one round. In channel 0, round 0 adds
  // message 200, rounds 1 and 2 change messages 199 and 198, round 3 changes 200, and round 4 adds
  // 201. After 400 rounds, each channel has 100 more messages.
  const channel = n % CHANNELS;
  const round = Math.floor(n / CHANNELS);
  const newest = MESSAGES + Math.floor(round / 4);
  return round % 4 === 0
    ? { isNew: true, message: message(channel, newest) }
    : { isNew: false, message: message(channel, newest - (round % 3), `Changed in round ${round}`) };
});

const fold = ({ isNew, message }: Event) => (isNew ? insertMessage(message) : replaceMessage(message));
const readAndFold = ({ isNew, message }: Event) => fold({ isNew, message: readMessage(message)! });

const resetState = () => setState({ lists: filledLists() });

/** Applies an event with plain copies of the changed objects, as careful code without any library would. */
function foldByHand(lists: Lists, { isNew, message }: Event): Lists {
  const list = lists[message.channel_id]!;
  const known = list.items.some(({ id }) => id === message.id);
  // A new message that is already there and a change to an unknown one both leave the lists as
  // they are, so the same object is returned.
  if (isNew === known) return lists;
  const items = isNew
    ? [...list.items, message]
    : list.items.map((entry) => (entry.id === message.id ? message : entry));
  // Only the affected list gets a new object. The other lists keep theirs, which lets readers
  // notice by identity that nothing changed.
  return { ...lists, [message.channel_id]: { ...list, items } };
}

function toolkitStore() {
  const slice = createSlice({
    name: 'lists',
    initialState: filledLists,
    reducers: {
      // Toolkit passes a draft to the reducer, so these assignments don't change the previous
      // state. The two conditions ignore the same events as `foldByHand`.
      fold(lists, { payload: { isNew, message } }: PayloadAction<Event>) {
        const { items } = lists[message.channel_id]!;
        const index = items.findIndex(({ id }) => id === message.id);
        if (isNew && index < 0) items.push(message);
        if (!isNew && index >= 0) items[index] = message;
      },
    },
  });
  const store = configureStore({
    reducer: slice.reducer,
    // Without these options, the library's development checks would be measured, too.
    middleware: (withDefaults) => withDefaults({ serializableCheck: false, immutableCheck: false }),
  });
  return { store, fold: slice.actions.fold };
}

/**
 * Fills the state anew before each run, because a second run on the same lists would find its new
 * messages already there and skip them.
 */
const foldAll = (fold: (event: Event) => void) => () => {
  resetState();
  return timed(() => events.forEach(fold))();
};
const ours = foldAll(readAndFold);

/** Counts the rows that re-render although their message hasn't changed, because its object was replaced. */
function needlessRenders(): number {
  resetState();
  let rows = 0;
  for (const event of events.slice(0, 2_000)) {
    // Keep the old lists for comparison by identity. This works because the store replaces changed
    // objects instead of altering them.
    const before = getState().lists;
    fold(event);
    for (const [id, { items }] of Object.entries(getState().lists)) {
      if (items === before[id]!.items) continue;
      const old = new Set(before[id]!.items);
      // An entry that isn't in the old set is a new object. The event's own message may be one, so
      // only the others count: if a change to one message copied all 200, this would add 199.
      rows += items.filter((entry) => !old.has(entry) && entry.id !== event.message.id).length;
    }
  }
  return rows;
}

export default async function benchStore(): Promise<void> {
  const name = `${EVENTS} live events into ${CHANNELS} channels of ${MESSAGES} messages`;
  await compare({
    name,
    ours,
    peer: () => {
      let lists = filledLists();
      return timed(() => {
        for (const event of events) lists = foldByHand(lists, event);
      })();
    },
    peerName: 'copied by hand',
  });
  await compare({
    name,
    ours,
    peer: () => {
      const { store, fold } = toolkitStore();
      return timed(() => {
        for (const event of events) store.dispatch(fold(event));
      })();
    },
    peerName: 'Redux Toolkit',
    rounds: 5,
  });
  // The only difference between the two sides is `readMessage`, so the gap between them is what
  // reading costs.
  await compare({ name, ours, peer: foldAll(fold), peerName: 'without mending odd values' });
  console.info(`  rows drawn again that an event doesn’t touch: ${needlessRenders()}`);
}
