/*
 * Turns the loosely typed `meta` of an agent's event message into the texts, text keys and flags
 * that a view can show. The functions depend on their arguments alone; even name lookups and the
 * translation are passed in. Missing or unexpected fields lead to a fallback instead of an error.
 */
import { trimmedText as text } from 'bolm-ui/fields';
import type { MessageMeta } from '@/lib/records/messages';
import type { TextKey } from '@/lib/texts/translate';
import type { InstructionAction } from '@/rules/instruction-actions';

type Meta = MessageMeta | null | undefined;

/**
 * Drops what isn't a string: `['a', 3, null]` becomes `['a']`, and anything but an array becomes
 * an empty list.
 */
const strings = (value: unknown): string[] =>
  Array.isArray(value) ? value.filter((entry): entry is string => typeof entry === 'string') : [];

// Membership

interface NameLookup {
  agentName: (id: string) => string | undefined;
  agentSlug: (id: string) => string | undefined;
  humanName: (id: string) => string | undefined;
}

/**
 * A type-only import, so this module doesn't load the translations at run time.
 */
type Translate = typeof import('@/lib/texts/translate').translate;

export const namedAgentIds = (meta: Meta): string[] => strings(meta?.agent_ids);

/**
 * Expects a membership kind: whatever is neither `not_member` nor `member_added` reads as a
 * removal.
 */
export function membershipLineText(kind: unknown, meta: Meta, names: NameLookup, translate: Translate) {
  if (kind === 'not_member') {
    const ids = namedAgentIds(meta);
    const list = ids.map((id) => `@${names.agentSlug(id) ?? names.agentName(id) ?? '?'}`).join(', ');
    return translate(ids.length === 1 ? 'members.notMember1' : 'members.notMemberN', { names: list });
  }
  return translate(kind === 'member_added' ? 'members.addedLine' : 'members.removedLine', {
    name: names.agentName(text(meta?.member_id)) ?? translate('members.agentGone'),
    by: names.humanName(text(meta?.by_user_id)) ?? translate('members.someone'),
  });
}

// Interrupted runs

type InterruptReason = 'restart' | 'timeout' | 'throttled' | 'connection';

/**
 * A missing or unknown reason counts as a lost connection.
 */
export function interruptReason(meta: Meta): InterruptReason {
  const { reason } = meta ?? {};
  return reason === 'restart' || reason === 'timeout' || reason === 'throttled' ? reason : 'connection';
}

/**
 * The order matters: a retry already under way outranks every other hint. A throttled run needs
 * both `retry` and a non-zero `auto_retry_in` for its own hint, and then gets it even if a
 * schedule started it.
 */
export function interruptHintKey(meta: Meta): TextKey {
  if (meta?.retrying) return 'interrupt.retried';
  if (interruptReason(meta) === 'throttled' && meta?.retry && meta.auto_retry_in) {
    return 'interrupt.hintThrottled';
  }
  return meta?.source === 'schedule' || !meta?.retry ? 'interrupt.hintSchedule' : 'interrupt.hint';
}

/**
 * Rounds to whole minutes, but at least one: 20 seconds give 1 and 90 give 2. A missing or
 * non-numeric value counts as 300 seconds, so 5.
 */
export function retryMinutes(meta: Meta): number {
  const seconds = Number(meta?.auto_retry_in ?? 300);
  return Math.max(1, Math.round((Number.isFinite(seconds) ? seconds : 300) / 60));
}

// Topics

interface TopicView {
  titleKey: TextKey;
  topic: string;
  summary: string;
  openPoints: string[];
  hintKey: TextKey | null;
  reverted: boolean;
  canUndo: boolean;
}

/**
 * Every kind except `topic_closed` is treated as a started topic, which has no hint and nothing to
 * undo.
 */
export function topicView(meta: Meta): TopicView {
  const topic = text(meta?.title);
  if (meta?.kind !== 'topic_closed') {
    const nothing = { summary: '', openPoints: [], hintKey: null, reverted: false, canUndo: false };
    return { titleKey: 'topic.started', topic, ...nothing };
  }
  const reverted = meta.decision === 'reverted';
  return {
    titleKey: topic ? 'topic.closed' : 'topic.closedUntitled',
    topic,
    summary: text(meta.summary),
    openPoints: strings(meta.open_points)
      .map((point) => point.trim())
      .filter(Boolean),
    hintKey: reverted ? 'topic.reverted' : 'topic.hint',
    reverted,
    canUndo: !reverted,
  };
}

// Changed instructions

interface InstructionChangeView {
  proposal: boolean;
  reason: string;
  titleKey: TextKey;
  decided: boolean;
  hintKey: TextKey;
  actions: InstructionAction[];
}

export function instructionChangeView(meta: Meta): InstructionChangeView {
  const proposal = meta?.kind === 'instructions_proposed';
  const reason = text(meta?.reason);
  // `as const` keeps the exact key, such as `selfEdit.proposedNoReason`, so that it can be checked
  // against `TextKey`.
  const titleKey = `selfEdit.${proposal ? 'proposed' : 'changed'}${reason ? '' : 'NoReason'}` as const;
  // Searching the fixed list narrows the type for the hint key below. An unknown decision leaves
  // the change undecided, with its actions still on offer.
  const decision = (['accepted', 'rejected', 'reverted'] as const).find(
    (one) => one === text(meta?.decision),
  );
  if (decision) {
    return {
      proposal,
      reason,
      titleKey,
      decided: true,
      hintKey: `selfEdit.decided.${decision}`,
      actions: [],
    };
  }
  return {
    proposal,
    reason,
    titleKey,
    decided: false,
    hintKey: proposal ? 'selfEdit.proposedHint' : 'selfEdit.changedHint',
    actions: proposal ? ['accept', 'reject'] : ['revert'],
  };
}
