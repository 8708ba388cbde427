/*
 * Builds the label of a fold: a translated text with the event's title or the agents' names in
 * bold.
 */
import { translate } from '@/lib/texts/translate';
import type { KnownAgents } from '@/ui/known-agents';
import type { Fold } from './folds';

/** Marks the place of the bold part in the translated text. */
const MARK = '\0';

/**
 * Falls back from the known agent to the name stored in a hidden message, then to an ellipsis.
 */
function nameOf(id: string, { hidden }: Fold, agents: KnownAgents): string {
  const known = agents.byId.get(id)?.name;
  return known ?? hidden.find(({ author }) => author.id === id)?.author.name ?? '…';
}

export function FoldLabel({ fold, agents }: { fold: Fold; agents: KnownAgents }) {
  const n = fold.hidden.length;
  if (fold.reason === 'event' && !fold.title) return translate('fold.eventNoTitle', { n });
  const event = fold.reason === 'event';
  const strong = event ? fold.title : fold.agentIds.map((id) => nameOf(id, fold, agents)).join(', ');
  // Splitting at the mark gives the text on either side of the bold part, wherever a language puts
  // it.
  const [before, after] = translate(event ? 'fold.event' : 'fold.agents', {
    n,
    title: MARK,
    names: MARK,
  }).split(MARK);
  return (
    <>
      {before}
      <b>{strong}</b>
      {after}
    </>
  );
}
