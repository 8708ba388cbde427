/*
 * Shows the names that can be mentioned while the person types, or a hint if none match. It holds
 * no state: the current row and the candidates come from the caller, and pointing or clicking is
 * reported back. The focus stays in the text field, which also handles the keys, so this list
 * responds to the pointer only.
 */
import { cx } from 'bolm-ui/cx';
import { translate } from '@/lib/texts/translate';
import { AgentAvatar } from '@/ui/agent-avatar';
import { HumanAvatar } from '@/ui/human-avatar';
import { SectionEmpty } from '@/ui/section-states';
import { candidateName, type MentionCandidate } from './mentions';

interface MentionPopoverProps {
  id: string;
  candidates: readonly MentionCandidate[];
  /**
   * An index into candidates, so it must be updated whenever that list changes.
   */
  current: number;
  myId: string | undefined;
  /** Whether people can be mentioned too, not only agents. */
  anyone: boolean;
  onPoint: (index: number) => void;
  onPick: (candidate: MentionCandidate) => void;
}

/**
 * The text field must refer to the current row by the same id, so both sides should build it here.
 * List id m and index 2 give m-2.
 */
export const optionId = (id: string, index: number) => `${id}-${index}`;

/**
 * An agent without a job gets an empty text. A person is described by whether the row is their
 * own.
 */
function about(candidate: MentionCandidate, myId: string | undefined): string {
  if (candidate.kind === 'agent') return candidate.agent.job ?? '';
  return translate(candidate.id === myId ? 'mention.you' : 'mention.human');
}

export function MentionPopover(props: MentionPopoverProps) {
  const { id, candidates, current, myId, anyone, onPoint, onPick } = props;
  // A click in the list must not take the focus from the text field.
  const keepFocus = (event: React.MouseEvent) => event.preventDefault();
  // An empty result is announced as a status, since a listbox without options would offer nothing
  // to choose.
  if (candidates.length === 0) {
    return (
      <div className="composer-mentions bw-popover" role="status" onMouseDown={keepFocus}>
        <SectionEmpty filtered title={translate(anyone ? 'chat.noMentionAny' : 'chat.noMention')}>
          {translate('state.mentionHint')}
        </SectionEmpty>
      </div>
    );
  }
  // The row that becomes current scrolls into view, and "nearest" leaves the list still if the row
  // is already visible. Pointer moves arrive in quick succession, so a row reports them only while
  // it isn't current. The key includes the kind, because an agent and a person could have the same
  // id.
  return (
    <div
      id={id}
      className={cx('composer-mentions', 'bw-popover', 'bw-scroll')}
      role="listbox"
      aria-label={translate('chat.mention')}
      onMouseDown={keepFocus}
    >
      {candidates.map((candidate, i) => (
        // biome-ignore lint/a11y/useFocusableInteractive: the text field keeps the focus and names the current row
        // biome-ignore lint/a11y/useKeyWithClickEvents: the text field handles the keys
        <div
          key={`${candidate.kind}:${candidate.id}`}
          id={optionId(id, i)}
          className="composer-mention-row"
          role="option"
          aria-selected={i === current}
          ref={i === current ? (row) => row?.scrollIntoView({ block: 'nearest' }) : undefined}
          onPointerMove={() => i !== current && onPoint(i)}
          onClick={() => onPick(candidate)}
        >
          {candidate.kind === 'agent' ? (
            <AgentAvatar agentId={candidate.id} size={24} state={candidate.agent.status.state} />
          ) : (
            <HumanAvatar human={candidate.human} size={24} />
          )}
          <span className="composer-mention-name">{candidateName(candidate)}</span>
          <span className="composer-mention-handle">@{candidate.handle}</span>
          <span className="composer-mention-about">{about(candidate, myId)}</span>
        </div>
      ))}
    </div>
  );
}
