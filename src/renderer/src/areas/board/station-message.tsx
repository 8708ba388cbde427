/*
 * Turns one stored message into an article with an avatar, a name, a clock time and Markdown text.
 * The author's type decides both avatar and name: agents are looked up by id, people by their
 * colleague name, and other authors get the system label.
 */
import { Avatar } from 'bolm-ui/avatar';
import type { BoardStation } from '@/lib/records/board';
import { translate } from '@/lib/texts/translate';
import { Markdown } from '@/rich-text/markdown';
import { AgentAvatar } from '@/ui/agent-avatar';
import { formatClock } from '@/ui/dates';
import { initialsOf } from '@/ui/initials';
import { useKnownAgents } from '@/ui/known-agents';
import { useHumansIndex, useMyDisplayName } from '@/ui/people';
import { useColleagueName } from './names';

const AVATAR = 24;

/** Shows one message of a matter's history. */
export function BoardStationMessage({ m }: { m: BoardStation['messages'][number] }) {
  const { byId, bySlug } = useKnownAgents();
  const { byHandle, myHandle } = useHumansIndex();
  const myName = useMyDisplayName();
  const { author_type: type, author_id: id, author_name, content, created_at } = m;
  // Computed for each message, because the hook has to run on every render, but used only for the
  // type `user`. An author without a colleague name is shown under the viewer's own name.
  const person = useColleagueName()(id, author_name) ?? myName;
  const name = () => {
    if (type === 'agent') return byId.get(id ?? '')?.name ?? author_name ?? '…';
    return type === 'user' ? person : translate('board.system');
  };
  return (
    <article className="bd-said">
      {type === 'agent' && id ? (
        <AgentAvatar agentId={id} size={AVATAR} still />
      ) : (
        <Avatar
          size={AVATAR}
          shape="circle"
          fallback={type === 'user' ? initialsOf(person).charAt(0) : '·'}
        />
      )}
      <div>
        <header>
          <b>{name()}</b> <small>{formatClock(created_at)}</small>
        </header>
        <Markdown text={content} agentsBySlug={bySlug} humansByHandle={byHandle} myHandle={myHandle} />
      </div>
    </article>
  );
}
