/*
 * Renders one version of the instructions with its author, state, texts and possible actions. It
 * holds no decision state of its own: the row says what is possible, `deciding` says what is under
 * way, and clicks go to the parent. The comparison of both texts is rendered only while `open` is
 * true.
 */
import { StatusChip, type StatusChipProps } from 'bolm-ui/badge';
import { Button } from 'bolm-ui/button';
import { ConsentButton } from 'bolm-ui/consent-button';
import type { Ref } from 'react';
import { translate } from '@/lib/texts/translate';
import { INSTRUCTION_ACTION_KEYS, type InstructionAction } from '@/rules/instruction-actions';
import { useTimeText } from '@/runs/clock';
import { formatClock, formatDayHeading } from '@/ui/dates';
import type { Deciding } from './use-instruction-versions';
import type { VersionRow, VersionState } from './version-rows';

/** The look of a version in the list, by its state. */
const VERSION_ROW_LOOKS: Record<VersionState, 'current' | 'pending' | 'done' | 'struck'> = {
  current: 'current',
  proposed: 'pending',
  applied: 'done',
  rejected: 'struck',
  reverted: 'struck',
};

/**
 * States that aren't listed get no tone, so only the current version and open proposals stand out.
 */
const TONES: Partial<Record<VersionState, StatusChipProps['tone']>> = { current: 'ok', proposed: 'warn' };

/**
 * One half of the comparison. A text of nothing but spaces is shown as empty in words, so that the
 * half isn't blank.
 */
const Side = ({ label, text }: { label: string; text: string }) => (
  <div>
    <dt>{label}</dt>
    <dd>{text.trim() || translate('selfEdit.empty')}</dd>
  </div>
);

interface VersionItemProps {
  row: VersionRow;
  agentName: string;
  /** The instructions that a proposal would change. */
  current: string;
  /**
   * Marks the version that the person was led to. It is independent of `open`, which changes with
   * the button.
   */
  selected: boolean;
  open: boolean;
  onOpen: () => void;
  /**
   * The decision under way for any version of the list, not just this one. While it is set, the
   * actions of every item are disabled.
   */
  deciding: Deciding | null;
  onDecide: (action: InstructionAction) => void;
  ref?: Ref<HTMLLIElement>;
}

export function VersionItem(props: VersionItemProps) {
  const { row, agentName, current, selected, open, onOpen, deciding, onDecide, ref } = props;
  const { version, by, state, reason, isRevert, actions } = row;
  // The time is computed inside the callback, so that a heading relative to today can be renewed.
  // A version without a date yields an empty text, which is filtered out of the head.
  const when = useTimeText(() =>
    version.created_at ? `${formatDayHeading(version.created_at)} · ${formatClock(version.created_at)}` : '',
  );
  const who = by === 'me' ? translate('selfEdit.byMe') : translate('selfEdit.byAgent', { name: agentName });
  // The row's reason is empty for a revert, since the raw one is a marker with an id, so a fixed
  // sentence takes its place.
  const text = isRevert ? translate('selfEdit.revertLine') : reason;
  // Compares the action too, because a proposal has two buttons and only the pressed one may show
  // progress: `accept` by its loading state, the others by `…`.
  const pressed = (action: InstructionAction) =>
    deciding?.versionId === version.id && deciding.action === action;
  // The text before a version is its stored predecessor. A proposal without one is compared with
  // the current instructions, any other version with an empty text.
  return (
    <li
      ref={ref}
      className="ap-version"
      data-look={VERSION_ROW_LOOKS[state]}
      aria-current={selected || undefined}
    >
      <div className="ap-version-head">
        <span>{[when, who].filter(Boolean).join(' · ')}</span>
        <StatusChip tone={TONES[state]}>{translate(`selfEdit.state.${state}`)}</StatusChip>
      </div>
      {text && <p>{text}</p>}
      {open && (
        <dl className="ap-version-texts">
          <Side
            label={translate('selfEdit.before')}
            text={version.previous ?? (state === 'proposed' ? current : '')}
          />
          <Side label={translate('selfEdit.after')} text={version.instructions} />
        </dl>
      )}
      <div className="ap-version-actions">
        <Button size="sm" variant="ghost" aria-expanded={open} onClick={onOpen}>
          {translate(open ? 'selfEdit.hide' : 'selfEdit.show')}
        </Button>
        {actions.map((action) => (
          <ConsentButton
            key={action}
            about={`${version.id} ${version.instructions}`}
            size="sm"
            variant={action === 'accept' ? 'primary' : 'ghost'}
            loading={action === 'accept' && pressed(action)}
            disabled={deciding !== null}
            onClick={() => onDecide(action)}
          >
            {action !== 'accept' && pressed(action) ? '…' : translate(INSTRUCTION_ACTION_KEYS[action])}
          </ConsentButton>
        ))}
      </div>
    </li>
  );
}
