/*
 * Draws a titled card with one switch per source and, from two sources upwards, buttons for
 * switching all of them. It holds no state: rows, scope and lock come from the caller, and each
 * click goes back through a callback. Missing rights and a lock both disable every control.
 */
import { Button } from 'bolm-ui/button';
import { Switch } from 'bolm-ui/switch';
import type { ReactNode } from 'react';
import { translate } from '@/lib/texts/translate';
import { SettingsCard, SettingsEmpty, SettingsLine } from '@/ui/settings-rows';
import { PrivacyLockNote, PrivacyLockTip, shownLockReason } from '../lock-notes';
import type { PrivacyLockReason, Scope } from '../locks';
import { PrivacySectionHead } from '../section-head';

interface Source {
  /**
   * Must be unique within the list: it is the React key and tells the caller which source was
   * switched.
   */
  id: string;
  lead: ReactNode;
  title: string;
  sub?: ReactNode;
  /** The accessible name of the switch. */
  label: string;
  /**
   * The state to show, which the callers work out from the lock rules and the stored value.
   */
  on: boolean;
}

interface SourceListProps {
  title: string;
  intro: string;
  empty: string;
  sources: readonly Source[];
  /**
   * Disables the bulk button that would change nothing: "all" disables switching on, "none"
   * switching off. With any other value both stay usable.
   */
  scope: Scope;
  lock: PrivacyLockReason | null;
  canEdit: boolean;
  onChange: (id: string, on: boolean) => void;
  onChangeAll: (on: boolean) => void;
}

/** Lists the sources of texts, each with its own switch. */
export function SourceList(props: SourceListProps) {
  const { title, intro, empty, sources, scope, lock, canEdit, onChange, onChangeAll } = props;
  const disabled = !canEdit || lock !== null;
  // Explains the lock once for the whole card. It also replaces the text for an empty list, so the
  // two never appear together.
  const note = shownLockReason(lock, canEdit);
  // Builds either bulk button; the argument is the state that it sets.
  const all = (on: boolean) => (
    <Button
      size="sm"
      variant="ghost"
      disabled={disabled || scope === (on ? 'all' : 'none')}
      onClick={() => onChangeAll(on)}
    >
      {translate(on ? 'privacy.allOn' : 'privacy.allOff')}
    </Button>
  );
  // The id, label and state are taken out of each source, so only the lead, title and subtitle are
  // spread onto the row.
  return (
    <>
      <PrivacySectionHead
        title={title}
        intro={intro}
        end={
          sources.length > 1 && (
            <>
              {all(true)}
              {all(false)}
            </>
          )
        }
      />
      <SettingsCard>
        <PrivacyLockNote reason={note} canEdit={canEdit} />
        {sources.length === 0 && !note && <SettingsEmpty>{empty}</SettingsEmpty>}
        {sources.map(({ id, label, on, ...row }) => (
          <SettingsLine
            key={id}
            {...row}
            end={
              <PrivacyLockTip reason={lock}>
                <Switch label={label} on={on} disabled={disabled} onChange={(next) => onChange(id, next)} />
              </PrivacyLockTip>
            }
          />
        ))}
      </SettingsCard>
    </>
  );
}
