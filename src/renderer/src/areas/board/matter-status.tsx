/*
 * Shows where a matter stands: chips for its state, the agents involved, the summary, what is
 * still needed, further detail lines and a footer with a refresh button. Everything is derived
 * from the card passed in, and nothing is copied into local state. A refresh therefore becomes
 * visible only when the owner's reload hands down a new card.
 */
import { AvatarStack } from 'bolm-ui/avatar';
import { StatusChip } from 'bolm-ui/badge';
import { Button } from 'bolm-ui/button';
import { Icon } from 'bolm-ui/icon';
import { showToast } from 'bolm-ui/toast';
import type { BoardCard } from '@/lib/records/board';
import { translate } from '@/lib/texts/translate';
import { refreshBoardCard } from '@/store/board';
import { AgentAvatar } from '@/ui/agent-avatar';
import { ModuleIcon } from '@/ui/module-icon';
import { useRequest } from '@/ui/use-request';
import { updatedText } from './card-facts';
import { detailLines } from './cards';
import type { BoardNames } from './names';

/**
 * Agents beyond this number get no avatar, and no count tells how many were left out.
 */
const MOST_AVATARS = 4;
/**
 * Maps the card's state to the color of its chip. A new state needs an entry here and also a text
 * under "board.col.".
 */
const TONE = { waiting: 'warn', working: 'ok', done: 'neutral' } as const;

const NeedsList = ({ card, names }: { card: BoardCard; names: BoardNames }) => (
  <ul className="bd-needs">
    {card.needs.map(({ id, agent_id, text }) => {
      // The lookup drops ids it has no name for, so agent can be undefined even if agent_id is
      // set. The avatar is then still drawn, but the text stands without a name before it.
      const [agent] = names.agents(agent_id ? [agent_id] : []);
      return (
        <li key={id}>
          {agent_id ? (
            <AgentAvatar agentId={agent_id} size={18} state="waiting" still />
          ) : (
            <Icon name="clock" size={13} />
          )}
          <span>
            {agent && <b>{agent}: </b>}
            {text}
          </span>
        </li>
      );
    })}
  </ul>
);

interface MatterStatusProps {
  card: BoardCard;
  names: BoardNames;
  reload: () => Promise<void>;
}

/** Shows the status of a matter. */
export function MatterStatus({ card, names, reload }: MatterStatusProps) {
  // busy is null while nothing runs. Any other value puts the refresh button into its loading
  // state.
  const { busy, run } = useRequest('board.refreshFailed');
  const { state, running, place, agent_ids, summary, needs, stale } = card;
  const lines = detailLines(card);
  // Each part can be empty, and stale can be false. The footer filters such parts out before
  // joining them: a current card in "#general" ends with "#general", not with " · false".
  const facts = [updatedText(card), names.place(card), stale && translate('board.stale')];
  // The order matters: the card is refreshed first, then the page reloads and picks up the result,
  // and only then does the toast report success. If either of the first two steps rejects, the
  // toast is skipped and the rejection goes to run.
  const refresh = async () => {
    await refreshBoardCard(card);
    await reload();
    showToast({ title: translate('board.refreshed'), duration: 2500 });
  };
  return (
    <section className="bd-stand" aria-label={translate('board.detail.stand')}>
      <header>
        <StatusChip tone={TONE[state]}>{translate(`board.col.${state}`)}</StatusChip>
        {running && (
          <StatusChip tone="ok" dot>
            {translate('board.running')}
          </StatusChip>
        )}
        {place.event_module && (
          <span className="bd-module">
            <ModuleIcon
              name={place.event_module}
              size={13}
              box={13}
              fallback={<Icon name="bolt" size={13} />}
            />
            {names.module(place.event_module)}
          </span>
        )}
        {agent_ids.length > 0 && (
          <AvatarStack className="bd-stand-team">
            {agent_ids.slice(0, MOST_AVATARS).map((id) => (
              <AgentAvatar key={id} agentId={id} size={22} still />
            ))}
          </AvatarStack>
        )}
      </header>
      {summary && <p>{summary}</p>}
      {needs.length > 0 && <NeedsList card={card} names={names} />}
      {lines.length > 0 && (
        <ul className="bd-lines">
          {lines.map((line, i) => (
            <li key={i}>{line}</li>
          ))}
        </ul>
      )}
      <footer>
        <span>{facts.filter(Boolean).join(' · ')}</span>
        <Button
          size="sm"
          variant="ghost"
          icon="refresh"
          loading={busy !== null}
          onClick={() => void run('refresh', refresh)}
        >
          {translate('board.refresh')}
        </Button>
      </footer>
    </section>
  );
}
