/*
 * Shows one pseudonym as a line with its original value, some details and the placeholder. The row
 * keeps no state and sends no requests: the menu, which only people with `canAdmin` get, hands
 * each action to a callback of the list.
 */
import { MenuItem, MenuSeparator } from 'bolm-ui/menu';
import type { PseudonymKey } from '@/lib/records/pseudonyms';
import { translate } from '@/lib/texts/translate';
import { formatShortYearDate } from '@/ui/dates';
import { SettingsLine, SettingsRowMenu } from '@/ui/settings-rows';
import { pseudoKeyTypeLabel } from '../vocabulary';

interface KeyRowProps {
  entry: PseudonymKey;
  canAdmin: boolean;
  /**
   * The list passes the same value to all rows, so while one pseudonym is being removed, the menu
   * items of the others are disabled too.
   */
  busy: boolean;
  onEdit: () => void;
  onStop: () => void;
  onRemove: () => void;
}

export function KeyRow({ entry, canAdmin, busy, onEdit, onStop, onRemove }: KeyRowProps) {
  const { value, placeholder, entity_type, last_seen_at, edited } = entry;
  const when = formatShortYearDate(last_seen_at);
  // Parts that don't apply are falsy and are filtered out before joining, so no separator is left
  // over. An unedited entry without a date shows only its kind.
  const about = [
    pseudoKeyTypeLabel(entity_type),
    when && translate('privacy.keysSeen', { when }),
    edited && translate('privacy.keyEdited'),
  ];
  return (
    <SettingsLine
      title={value}
      sub={about.filter(Boolean).join(' · ')}
      end={
        <>
          <code className="bw-code">{placeholder}</code>
          {canAdmin && (
            <SettingsRowMenu label={translate('privacy.rowMenu', { term: value })}>
              <MenuItem icon="edit" disabled={busy} onSelect={onEdit}>
                {translate('privacy.menuEdit')}
              </MenuItem>
              <MenuItem icon="eye" disabled={busy} onSelect={onStop}>
                {translate('privacy.keyExclude')}
              </MenuItem>
              <MenuSeparator />
              <MenuItem icon="trash" tone="danger" disabled={busy} onSelect={onRemove}>
                {translate('privacy.keyRemoveShort')}
              </MenuItem>
            </SettingsRowMenu>
          )}
        </>
      }
    />
  );
}
