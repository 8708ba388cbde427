/*
 * Renders the note in the conversation that reports a change to an agent's memory, with wording
 * from contextNoteText. An overflow note also gets a button that opens ContextResetDialog. The
 * button depends on the message list in the store, so it disappears once that list contains a
 * reset that settles the overflow.
 */
import { Button } from 'bolm-ui/button';
import { useState } from 'react';
import { ContextResetDialog } from '@/context-usage/context-actions';
import type { Channel, Message } from '@/lib/records/messages';
import { currentLang, translate } from '@/lib/texts/translate';
import { useStore } from '@/store/state';
import { useKnownAgents } from '@/ui/known-agents';
import { contextAgentIds, contextNoteText, isOverflowResolved } from './context-notes';

function StartOver({ message, channel }: { message: Message; channel: Channel }) {
  const [asking, setAsking] = useState(false);
  const { byId } = useKnownAgents();
  // Only the first agent named by the note is offered for a reset, even if the note lists several.
  const [agentId] = contextAgentIds(message);
  const root = message.thread_root_id;
  // A reset is looked for in the list the note belongs to: the thread's if it has a root,
  // otherwise the channel's. A list that isn't loaded counts as empty, so the overflow stays
  // unresolved.
  const resolved = useStore((state) =>
    isOverflowResolved(message, (root ? state.threads[root] : state.lists[channel.id])?.items ?? []),
  );
  const member = channel.members.some(({ type, id }) => type === 'agent' && id === agentId);
  // This check has to follow the hooks above, because React needs them to run in the same order on
  // each render.
  if (!agentId || !byId.has(agentId) || !member || resolved) return null;
  return (
    <>
      <Button size="sm" icon="refresh" onClick={() => setAsking(true)}>
        {translate('context.startOver')}
      </Button>
      {asking && (
        <ContextResetDialog
          channel={channel}
          threadRootId={root ?? null}
          agentId={agentId}
          onClose={() => setAsking(false)}
        />
      )}
    </>
  );
}

/** Says what happened to an agent's memory. The tile around it shows the icon and the time. */
export function ContextNote({ message, channel }: { message: Message; channel: Channel }) {
  const { byId } = useKnownAgents();
  const [title, detail] = contextNoteText(message, (id) => byId.get(id)?.name, currentLang(), translate);
  return (
    <div className="msg-outcome">
      <p>{title}</p>
      <p className="msg-hint">{detail}</p>
      {message.meta?.kind === 'context_overflow' && <StartOver message={message} channel={channel} />}
    </div>
  );
}
