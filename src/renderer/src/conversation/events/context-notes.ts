/*
 * Turns the metadata of a memory event into a title and a detail text, and decides whether an
 * overflow has been settled. Both start from contextAgentIds, which reads the agents from either
 * form of the metadata. Translation, names and language are passed in, so the functions depend
 * only on their arguments.
 */
import { formatTokens, joinAgentNames } from '@/context-usage/usage';
import type { Message } from '@/lib/records/messages';
import type { Lang } from '@/lib/texts/translate';

type Translate = typeof import('@/lib/texts/translate').translate;

export function contextAgentIds({ meta }: Pick<Message, 'meta'>): string[] {
  // A list in agent_ids wins over the single agent_id, even if the list is empty. Entries that
  // aren't strings are dropped, so a note without agents gives an empty array.
  const ids: unknown[] = Array.isArray(meta?.agent_ids) ? meta.agent_ids : [meta?.agent_id];
  return ids.filter((id) => typeof id === 'string');
}

const capital = (text: string) => text.charAt(0).toUpperCase() + text.slice(1);
/**
 * Zero, negative and non-numeric counts become null, which the texts treat as unknown.
 */
const tokenCount = (value: unknown) => (typeof value === 'number' && value > 0 ? value : null);

/** Describes what happened to an agent's memory of a conversation. */
export function contextNoteText(
  message: Pick<Message, 'meta'>,
  nameOf: (agentId: string) => string | undefined,
  language: Lang,
  translate: Translate,
): [title: string, detail: string] {
  const { meta } = message;
  const gone = translate('context.agentGone');
  const names = contextAgentIds(message).map((id) => nameOf(id) ?? gone);
  const all = joinAgentNames(names, translate('context.and')) || gone;
  if (meta?.kind === 'context_overflow') {
    const title = translate('context.tileOverflow', { name: names[0] ?? gone });
    return [capital(title), translate('context.tileOverflowDetail')];
  }
  if (meta?.kind === 'context_reset') {
    const key = names.length > 1 ? 'context.tileResetN' : 'context.tileReset1';
    return [translate('context.tileReset'), capital(translate(key, { names: all }))];
  }

  // Any kind other than an overflow or a reset ends up here and is described as compacted.
  const before = tokenCount(meta?.pre_tokens);
  const after = tokenCount(meta?.post_tokens);
  const title = translate('context.tileCompacted');
  if (before === null) return [title, capital(all)];
  // The "from, to" text needs a real decrease. 80,000 to 12,000 shows both numbers, while 12,000
  // to 80,000 shows only the count from before.
  const detail =
    after !== null && after < before
      ? translate('context.tileCompactedFromTo', {
          name: all,
          pre: formatTokens(before, language),
          post: formatTokens(after, language),
        })
      : translate('context.tileCompactedPre', { name: all, tokens: formatTokens(before, language) });
  return [title, capital(detail)];
}

/** Returns whether a later reset includes all agents whose history had grown too long. */
export function isOverflowResolved(overflow: Message, list: readonly Message[]): boolean {
  const stuck = contextAgentIds(overflow);
  const since = Date.parse(overflow.created_at);
  return list.some((message) => {
    // A reset with the same timestamp as the overflow still counts; only earlier ones are skipped.
    if (message.meta?.kind !== 'context_reset' || Date.parse(message.created_at) < since) return false;
    const fresh = contextAgentIds(message);
    // One reset must cover every stuck agent. Separate resets for "ada" and "bo" don't add up.
    return stuck.every((id) => fresh.includes(id));
  });
}
