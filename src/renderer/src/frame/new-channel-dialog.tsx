/*
 * Asks for a channel's name, topic and agents, creates the channel and opens it. The typed name is
 * turned into a slug, which is what the service gets. If an attempt fails without a clear refusal,
 * the slug is remembered, and a retry with the same slug first looks for a channel that the failed
 * attempt may have created. While a request is running, `busy` blocks changes, closing by the
 * person and a second attempt.
 */
import { Button } from 'bolm-ui/button';
import { Dialog } from 'bolm-ui/dialog';
import { Icon } from 'bolm-ui/icon';
import { TextField } from 'bolm-ui/text-field';
import { type KeyboardEvent, useId, useRef, useState } from 'react';
import { toApiError } from '@/lib/api/api-error';
import type { Agent } from '@/lib/records/agents';
import { translate } from '@/lib/texts/translate';
import { withoutGuide } from '@/store/agents/agents';
import { putChannel } from '@/store/conversations/channel-list';
import { openChannel } from '@/store/conversations/channels';
import { awaitPlace } from '@/store/place/late-places';
import { counters, getApi, getState, useStore } from '@/store/state';
import { AgentAvatar } from '@/ui/agent-avatar';
import { channelNameOf } from '@/ui/channel-edit-dialog';
import { ErrorBanner } from '@/ui/error-banner';
import { useCloseOnContextSwitch } from '@/ui/use-close-on-context-switch';
import { useDialogError } from '@/ui/use-dialog-error';
import { useDiscardQuestion } from '@/ui/use-discard-question';
import './channel-texts';
import './channel-dialogs.css';

interface AgentPicksProps {
  agents: readonly Agent[];
  chosen: ReadonlySet<string>;
  onToggle: (id: string) => void;
}

/**
 * Shows the agents as toggle buttons. It keeps no selection itself: a click only reports the id,
 * and the dialog passes back a new `chosen` set.
 */
function AgentPicks({ agents, chosen, onToggle }: AgentPicksProps) {
  const id = useId();
  return (
    <fieldset className="agent-picks" aria-describedby={id}>
      <legend className="bw-label">{translate('newChannel.agents')}</legend>
      <div>
        {agents.map((agent) => (
          <button
            key={agent.id}
            type="button"
            aria-pressed={chosen.has(agent.id)}
            onClick={() => onToggle(agent.id)}
          >
            <AgentAvatar agentId={agent.id} size={24} still />
            <span>{agent.name}</span>
            {chosen.has(agent.id) && <Icon name="check" size={14} />}
          </button>
        ))}
      </div>
      <p id={id} className="bw-hint">
        {translate('newChannel.agentsHint')}
      </p>
    </fieldset>
  );
}

export function NewChannelDialog({ onClose }: { onClose: () => void }) {
  useCloseOnContextSwitch(onClose);
  const [name, setName] = useState('');
  const [topic, setTopic] = useState('');
  const [chosen, setChosen] = useState<ReadonlySet<string>>(new Set());
  const [busy, setBusy] = useState(false);
  const [error, setError] = useState<unknown>(null);
  const [, , reportIfClosed] = useDialogError(translate('newChannel.failed'));
  const agents = withoutGuide(useStore((state) => state.agents));
  // Empty if the name yields no usable slug; then the create button is disabled and `create`
  // returns at once.
  const slug = channelNameOf(name);
  // Spaces alone don't count as input, so they don't lead to the question.
  const { leave, question } = useDiscardQuestion(`${name}${topic}`.trim() !== '' || chosen.size > 0, busy);

  /** Ignores changes while the channel is being created. They would be lost, because the dialog closes afterwards. */
  const change = (set: () => void) => busy || set();
  const toggle = (id: string) =>
    change(() =>
      setChosen((old) => {
        // React skips the update if it gets the same set again, so a copy is changed. `delete`
        // returns false if the id wasn't chosen, and only then is it added.
        const next = new Set(old);
        if (!next.delete(id)) next.add(id);
        return next;
      }),
    );

  // Determined once, when the dialog opens. A channel of the same name that was already known then
  // isn't mistaken for one created here.
  const [channelsBefore] = useState(() => new Set(getState().channels.map(({ id }) => id)));
  /** The channel name of a failed attempt without a response. The service may have created the channel anyway. */
  const unansweredName = useRef('');
  // On a first attempt the remembered name is empty and differs from the slug, so no request is
  // made. The same applies if the person changes the name after a failure. If the list doesn't
  // contain the channel, `create` goes on to create it.
  const findCreated = async () => {
    if (unansweredName.current !== slug) return undefined;
    const channels = await getApi()!.listChannels();
    return channels.find(
      ({ id, kind, name }) => kind === 'channel' && name === slug && !channelsBefore.has(id),
    );
  };

  const create = async () => {
    // The Enter key reaches this function without the button, so the button's disabled state isn't
    // enough.
    if (!slug || busy) return;
    setBusy(true);
    setError(null);
    // Both are taken before the first `await`, so that they describe the moment of the request.
    // Taken later, they would miss a switch that happened while waiting.
    const generation = counters.loadGeneration;
    const isAwaited = awaitPlace();
    try {
      // The agent ids follow the order of `agents`, not the order of the clicks, and a chosen
      // agent that has since left the list is omitted. An empty topic isn't sent at all.
      const channel =
        (await findCreated()) ??
        (await getApi()!.createChannel({
          name: slug,
          ...(topic.trim() && { topic: topic.trim() }),
          agent_ids: agents.flatMap(({ id }) => (chosen.has(id) ? id : [])),
        }));
      // If the person has switched to another organisation, its list mustn't get this channel.
      if (generation === counters.loadGeneration) {
        putChannel(channel);
        // If the place is no longer awaited, the channel only appears in the list.
        if (isAwaited()) openChannel(channel.id);
      }
      // `busy` stays true after a success, so nothing can start a second creation before the
      // dialog is gone.
      onClose();
    } catch (failure) {
      // After a refusal there is no new channel to look for. A name remembered from an earlier
      // attempt is kept, because that attempt may still have created one.
      if (!toApiError(failure).refused) unansweredName.current = slug;
      setError(failure);
      reportIfClosed(failure);
      setBusy(false);
    }
  };
  // Used only by the name field; Enter in the topic field doesn't create the channel.
  const onEnter = (event: KeyboardEvent) => {
    if (event.key === 'Enter') void create();
  };

  return (
    <Dialog
      title={translate('newChannel.title')}
      asks
      onClose={() => busy || leave(onClose)}
      footer={
        <>
          <Button variant="ghost" disabled={busy} onClick={onClose}>
            {translate('cancel')}
          </Button>
          <Button variant="primary" disabled={!slug} loading={busy} onClick={() => void create()}>
            {translate('create')}
          </Button>
        </>
      }
    >
      <div className="channel-form">
        <TextField
          label={translate('newChannel.name')}
          placeholder={translate('newChannel.namePlaceholder')}
          // The name that the channel will get, if it differs from the typed one.
          hint={slug && slug !== name.trim() ? `#${slug}` : undefined}
          value={name}
          autoComplete="off"
          data-autofocus
          onChange={(event) => change(() => setName(event.target.value))}
          onKeyDown={onEnter}
        />
        <TextField
          label={translate('newChannel.topic')}
          value={topic}
          autoComplete="off"
          onChange={(event) => change(() => setTopic(event.target.value))}
        />
        {agents.length > 0 && <AgentPicks agents={agents} chosen={chosen} onToggle={toggle} />}
        <ErrorBanner lead={`${translate('newChannel.failed')}:`}>{error}</ErrorBanner>
        {question}
      </div>
    </Dialog>
  );
}
