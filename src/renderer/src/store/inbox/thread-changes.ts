import type { Message } from '@/lib/records/messages';
import { applyThreadReply, type ReplyFlags, threadTime } from '@/rules/thread-list';
import { type Change, Journal } from '@/store/journal';
import type { ThreadList } from '../types';

export const threadJournal = new Journal('threadList');

/** All changes to the inbox between its loads must use this function, so that a late response can't undo them. */
export const changeThreadList = (change: Change<ThreadList>): void => threadJournal.change(change);

/** Adds a reply to its thread. If a late response replaces the list, the reply is only added again if it is missing. */
export function addThreadReply(reply: Message, flags: ReplyFlags): void {
  const add: Change<ThreadList> = (list) => applyThreadReply(list, reply, flags).state;
  threadJournal.change(add, (list) => {
    const thread = list.items.find((item) => item.root.id === reply.thread_root_id);
    return thread && threadTime(thread) >= reply.created_at ? list : add(list);
  });
}
