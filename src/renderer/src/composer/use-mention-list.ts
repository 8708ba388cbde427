import { useId, useMemo, useState } from 'react';
import type { Channel } from '@/lib/records/messages';
import { withoutGuide } from '@/store/agents/agents';
import { uiLocale } from '@/ui/dates';
import { useAgentsIndex, useHumansIndex } from '@/ui/people';
import { type MentionCandidate, mentionCandidates, type OpenMention } from './mentions';
import type { Field } from './use-field';

const NONE: MentionCandidate[] = [];

/** Returns the people and agents that match a mention being typed, and handles the keys that choose one. */
export function useMentionList(field: Field, mention: OpenMention | null, members: Channel['members']) {
  const id = useId();
  const { agents } = useAgentsIndex();
  const { humans } = useHumansIndex();
  const query = mention?.query ?? null;
  const candidates = useMemo(
    () =>
      query === null
        ? NONE
        : mentionCandidates(query, withoutGuide([...agents]), humans, members, uiLocale()),
    [query, agents, humans, members],
  );
  // A newly opened list starts at its first name. If dictated words have only moved the mention, the choice stays.
  const [point, setPoint] = useState({ mention, index: 0 });
  if (point.mention !== mention)
    setPoint({ mention, index: point.mention?.query === query ? point.index : 0 });
  const current = Math.min(point.index, Math.max(0, candidates.length - 1));
  const pointAt = (index: number) => setPoint({ mention, index });

  const pick = ({ handle }: MentionCandidate) => {
    const caret = field.ref.current?.selectionStart;
    if (!mention || caret === undefined) return;
    // In the middle of a sentence, there is already a space after the name.
    const end = field.text()[caret] === ' ' ? caret + 1 : caret;
    field.replace(mention.start, Math.max(end, mention.start), `@${handle} `);
    field.closeMention();
  };

  /** Returns whether the list has handled the key. */
  const onKey = (event: KeyboardEvent): boolean => {
    const { length } = candidates;
    if (!mention || length === 0) return false;
    const chosen = candidates[current];
    if (event.key === 'ArrowDown') pointAt((current + 1) % length);
    else if (event.key === 'ArrowUp') pointAt((current + length - 1) % length);
    else if (event.key === 'Escape') field.closeMention();
    else if (((event.key === 'Enter' && !event.shiftKey) || event.key === 'Tab') && chosen) pick(chosen);
    else return false;
    event.preventDefault();
    return true;
  };

  return { id, candidates, current, pointAt, pick, onKey, anyone: humans.length > 0 };
}

export type MentionList = ReturnType<typeof useMentionList>;
