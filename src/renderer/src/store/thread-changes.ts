import type { Message } from '@/lib/records/messages';
import { applyThreadReply, type ReplyFlags, threadTime } from '@/rules/thread-list';
import { type Change, Journal } from './journal';
import { getState, setState } from './state';
import type { ThreadList } from './types';

export const threadJournal = new Journal<ThreadList>();

/** What happens to the inbox between its loads goes through here, so that late answers can't undo it. */
export function changeThreadList(change: Change<ThreadList>): void {
  threadJournal.note(change);
  apply(change);
}

function apply(change: Change<ThreadList>): void {
  const { threadList } = getState();
  const next = change(threadList);
  if (next !== threadList) setState({ threadList: next });
}

/** Unlike other changes, a reply must not be made again where the answer already counts it. */
export function addThreadReply(reply: Message, flags: ReplyFlags): void {
  const add: Change<ThreadList> = (list) => applyThreadReply(list, reply, flags).state;
  threadJournal.note((list) => {
    const thread = list.items.find((item) => item.root.id === reply.thread_root_id);
    return thread && threadTime(thread) >= reply.created_at ? list : add(list);
  });
  apply(add);
}
