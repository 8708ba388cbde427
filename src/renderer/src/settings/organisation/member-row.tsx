/*
 * Renders one member as a settings line with avatar, name and address, and on the right what the
 * viewer may do. The row keeps no state and calls no API; choices go to the parent through
 * callbacks. The rights select one of three endings: a role menu that also contains the removal, a
 * role label with a small menu for the removal, or the label alone.
 */
import { MenuChoice, MenuItem, MenuSeparator } from 'bolm-ui/menu';
import type { OrgMember, OrgRole } from '@/lib/records/people';
import { translate } from '@/lib/texts/translate';
import { formatDayLongMonth } from '@/ui/dates';
import { HumanAvatar } from '@/ui/human-avatar';
import { roleLabel } from '@/ui/org-role';
import { SettingsSelect } from '@/ui/settings-controls';
import { SettingsLine, SettingsRowMenu } from '@/ui/settings-rows';
import { memberName } from './members';

interface MemberRowProps {
  member: OrgMember;
  isMe: boolean;
  /**
   * With changeRole set, the row doesn't look at remove, because the role menu contains the
   * removal anyway. This fits memberRights, which grants changeRole only together with remove.
   */
  rights: { changeRole: boolean; remove: boolean };
  busy: boolean;
  onRole: (role: OrgRole) => void;
  onMakeOwner: () => void;
  onRemove: () => void;
}

export function MemberRow({ member, isMe, rights, busy, onRole, onMakeOwner, onRemove }: MemberRowProps) {
  const { email, role, joined_at, avatar_url } = member;
  const name = memberName(member);
  // Without a join date this stays falsy, and the filter in `sub` drops it, so that no separator
  // is left behind the address.
  const joined = joined_at && translate('s1.members.lastSeen', { date: formatDayLongMonth(joined_at) });
  // Builds the handler for one role. Choosing the role that the member already has doesn't call
  // onRole.
  const choose = (next: OrgRole) => () => next !== role && onRole(next);
  // Both branches of `end` use this item, but only one of them is rendered. The label takes the
  // text before the first space: "Anna Berg" becomes "Anna", and an address standing in for a
  // missing name stays whole.
  const removeItem = (
    <MenuItem icon="userMinus" tone="danger" onSelect={onRemove}>
      {translate('s1.members.remove', { name: name.split(' ')[0] })}
    </MenuItem>
  );
  return (
    <SettingsLine
      lead={<HumanAvatar human={{ name, avatar_url }} size={32} />}
      title={
        <>
          {name}
          {isMe && <small>{translate('orgset.you')}</small>}
        </>
      }
      sub={[email, joined].filter(Boolean).join(' · ')}
      end={
        rights.changeRole ? (
          <SettingsSelect
            value={roleLabel(role)}
            label={translate('orgset.roleFor', { name })}
            disabled={busy}
          >
            <MenuChoice
              on={role === 'admin'}
              title={roleLabel('admin')}
              sub={translate('s1.members.roleAdminHint')}
              onSelect={choose('admin')}
            />
            <MenuChoice
              on={role === 'member'}
              title={roleLabel('member')}
              sub={translate('s1.members.roleMemberHint')}
              onSelect={choose('member')}
            />
            <MenuSeparator />
            <MenuItem onSelect={onMakeOwner}>{translate('s1.members.makeOwner')}</MenuItem>
            <MenuSeparator />
            {removeItem}
          </SettingsSelect>
        ) : (
          <>
            <span className="member-role">{roleLabel(role)}</span>
            {rights.remove && (
              <SettingsRowMenu label={translate('s1.moreAbout', { name })}>{removeItem}</SettingsRowMenu>
            )}
          </>
        )
      }
    />
  );
}
