import { useId, useMemo, useState } from 'react';
import type { Channel } from '@/lib/records/messages';
import { withoutGuide } from '@/store/agents/agents';
import { uiLocale } from '@/ui/dates';
import { useAgentsIndex, useHumansIndex } from '@/ui/people';
import { type MentionCandidate, mentionCandidates, type OpenMention } from './mentions';
import type { Field } from './use-field';

const NONE: MentionCandidate[] = [];

/** Whom the name being typed may mean, and the keys that choose among them. */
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
  // A list that opens begins with its first name. In one that spoken words have only moved, the chosen name stays.
  const [point, setPoint] = useState({ mention, index: 0 });
  if (point.mention !== mention)
    setPoint({ mention, index: point.mention?.query === query ? point.index : 0 });
  const current = Math.min(point.index, Math.max(0, candidates.length - 1));
  const pointAt = (index: number) => setPoint({ mention, index });

  const pick = ({ handle }: MentionCandidate) => {
    const caret = field.ref.current?.selectionStart;
    if (!mention || caret === undefined) return;
    // A name in the middle of a sentence has its blank already.
    const end = field.text()[caret] === ' ' ? caret + 1 : caret;
    field.replace(mention.start, Math.max(end, mention.start), `@${handle} `);
    field.closeMention();
  };

  /** True when the key was meant for the list. */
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
