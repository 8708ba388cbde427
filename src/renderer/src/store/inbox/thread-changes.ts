import type { Message } from '@/lib/records/messages';
import { applyThreadReply, type ReplyFlags, threadTime } from '@/rules/thread-list';
import { type Change, Journal } from '@/store/journal';
import type { ThreadList } from '../types';

export const threadJournal = new Journal('threadList');

/** What happens to the inbox between its loads goes through here, so that late answers can't undo it. */
export const changeThreadList = (change: Change<ThreadList>): void => threadJournal.change(change);

/** Unlike other changes, a reply must not be made again where the answer already counts it. */
export function addThreadReply(reply: Message, flags: ReplyFlags): void {
  const add: Change<ThreadList> = (list) => applyThreadReply(list, reply, flags).state;
  threadJournal.change(add, (list) => {
    const thread = list.items.find((item) => item.root.id === reply.thread_root_id);
    return thread && threadTime(thread) >= reply.created_at ? list : add(list);
  });
}
