/*
 * Shows the current context, which is an organisation or the personal one with the id null, as a
 * button, and opens a menu for switching to another. A single state value drives the menu and its
 * submenu, so a click and the keyboard shortcut end up at the same list. A row and a digit key
 * both hand the switch to guardUnsaved, which stands between the choice and switchContext. The
 * marks in the rows and the dot on the button are worked out from the same unread badges in the
 * store.
 */
import { CountBadge } from 'bolm-ui/badge';
import { cx } from 'bolm-ui/cx';
import { Icon } from 'bolm-ui/icon';
import { Kbd } from 'bolm-ui/kbd';
import { Menu, MenuChoice, MenuItem, MenuLabel, MenuSeparator } from 'bolm-ui/menu';
import { isDialogOpen } from 'bolm-ui/open-layer';
import { DropdownMenu } from 'radix-ui';
import { type ReactNode, useEffect, useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { openInviteDialog } from '@/settings/open-invite-dialog';
import { contextUnreadBadge } from '@/store/inbox/context-unread';
import { contextKey } from '@/store/place/context';
import { switchContext } from '@/store/session/orgs';
import { getState, useStore } from '@/store/state';
import type { AppState } from '@/store/types';
import { OrgMark } from '@/ui/org-mark';
import { useOrgRole } from '@/ui/org-role';
import { useMyDisplayName } from '@/ui/people';
import { isMacPlatform, shortcutLabel } from '@/ui/platform';
import { guardUnsaved } from '@/ui/unsaved';
import { onCreateOrgRequest, openSettings } from '@/ui/window-events';
import { contextDigitFromKey, contextDigits, contextForDigit, isSwitcherShortcut } from './context-keys';
import { CreateOrgDialog } from './create-org-dialog';
import './context-switcher.css';

/**
 * The second argument tells contextUnreadBadge whether this context is the one now open, since the
 * badge depends on it.
 */
const badgeOf = ({ contextUnread, contextOrgId }: AppState, orgId: string | null) =>
  contextUnreadBadge(contextUnread[contextKey(orgId)], orgId === contextOrgId);

/**
 * Counts contexts, not messages: if one organisation has a badge with the count 5, another has a
 * dot and the rest have none, the result is 2.
 */
const newsElsewhere = (state: AppState): number =>
  [null, ...state.orgs.map((org) => org.id)].filter((id) => badgeOf(state, id) !== null).length;

/** Marks unread messages in another context: with their number if they notify the person, else with a dot. */
function ContextUnreadMark({ orgId, className }: { orgId: string | null; className?: string }) {
  // Reduces the badge to one plain value: undefined for no mark, 0 for the dot, and 3 for a badge
  // with the count 3.
  const count = useStore((state) => {
    const badge = badgeOf(state, orgId);
    return badge === 'dot' ? 0 : badge?.count;
  });
  // The test is for undefined and not for a falsy value, because 0 must still reach the dot below.
  if (count === undefined) return null;
  return (
    <span className={cx('ctx-mark', className)}>
      {count > 0 ? (
        <CountBadge mention value={count} label={translate('org.unreadNotify', { n: count })} />
      ) : (
        <span className="ctx-dot" role="img" aria-label={translate('org.unreadDot')} />
      )}
    </span>
  );
}

interface ContextRowProps {
  id: string | null;
  /** The organisation's or the person's name, which provides the initials if there is no logo. */
  markName: string;
  /**
   * The text of the row. It differs from markName in the personal context, where the row shows a
   * translated label but the mark uses the person's name.
   */
  name: string;
  avatar?: string | null;
  current: boolean;
  shortcut?: string;
}

/**
 * The click passes the switch on as a callback, so it's up to guardUnsaved when, and whether, the
 * context changes.
 */
function ContextRow({ id, markName, name, avatar, current, shortcut }: ContextRowProps) {
  return (
    <MenuChoice
      on={current}
      lead={<OrgMark id={id} name={markName} logo={avatar} size={20} />}
      title={
        <span className="ctx-row">
          <span className="ctx-row-name">{name}</span>
          <ContextUnreadMark orgId={id} />
          {shortcut && <Kbd>{shortcut}</Kbd>}
        </span>
      }
      onSelect={() => guardUnsaved(() => void switchContext(id))}
    />
  );
}

function ContextList({ onCreate }: { onCreate: () => void }) {
  const orgs = useStore((state) => state.orgs);
  const contextOrgId = useStore((state) => state.contextOrgId);
  const email = useStore((state) => state.profile?.user.email);
  const displayName = useMyDisplayName();
  // Keyed by context id, with null for the personal one. With two organisations the personal
  // context gets the digit 3. With nine or more it gets no digit, so the lookup gives undefined
  // and its row shows no shortcut.
  const digits = new Map(contextDigits(orgs).map(({ id, digit }) => [id, shortcutLabel(`⌘${digit}`)]));
  return (
    <>
      {email && <MenuLabel>{email}</MenuLabel>}
      {orgs.map(({ id, name, avatar_url }) => (
        <ContextRow
          key={id}
          id={id}
          markName={name}
          name={name}
          avatar={avatar_url}
          current={id === contextOrgId}
          shortcut={digits.get(id)}
        />
      ))}
      <ContextRow
        id={null}
        markName={displayName}
        name={translate('org.personal')}
        current={contextOrgId === null}
        shortcut={digits.get(null)}
      />
      <MenuSeparator />
      <MenuItem icon="plus" onSelect={onCreate}>
        {translate('orgNew.title')}
      </MenuItem>
    </>
  );
}

interface SwitchSubmenuProps {
  open: boolean;
  onOpenChange: (open: boolean) => void;
  children: ReactNode;
}

/** Like the UI kit's submenu, but controlled by the caller, so that a shortcut can open it too. */
function SwitchSubmenu({ open, onOpenChange, children }: SwitchSubmenuProps) {
  return (
    <DropdownMenu.Sub open={open} onOpenChange={onOpenChange}>
      <DropdownMenu.SubTrigger className="bw-menu-item">
        <Icon name="swap" />
        <span className="bw-menu-text">{translate('nav.switchOrg')}</span>
        <Kbd>{isMacPlatform() ? '⌃⌘O' : 'Ctrl+Alt+O'}</Kbd>
        <Icon name="chevronRight" size={14} />
      </DropdownMenu.SubTrigger>
      <DropdownMenu.Portal>
        <DropdownMenu.SubContent
          className="bw-popover bw-menu d1-orgmenu ctx-menu"
          sideOffset={8}
          collisionPadding={8}
        >
          {children}
        </DropdownMenu.SubContent>
      </DropdownMenu.Portal>
    </DropdownMenu.Sub>
  );
}

/**
 * The caller must pass the same function on each render. It is the effect's dependency, so a new
 * one would remove the window listener and add it again every time.
 */
function useContextKeys(openSwitcher: () => void): void {
  useEffect(() => {
    const onKeyDown = (event: KeyboardEvent) => {
      // Another handler has already dealt with this key press.
      if (event.defaultPrevented) return;
      const mac = isMacPlatform();
      if (isSwitcherShortcut(event, mac)) {
        // The key press is claimed even if a dialog is open; the dialog only keeps the switcher
        // from opening.
        event.preventDefault();
        if (!isDialogOpen()) openSwitcher();
        return;
      }
      const digit = contextDigitFromKey(event, mac);
      // Reads the organisations at the moment of the key press, so the listener needn't be
      // replaced when the list changes.
      const target = digit === undefined ? undefined : contextForDigit(getState().orgs, digit);
      // Only undefined means that there is nothing to switch to, because null is the personal
      // context. With two organisations, digit 3 gives null and goes on, while digit 4 gives
      // undefined and leaves the key to others.
      if (target === undefined) return;
      event.preventDefault();
      if (isDialogOpen() || target === getState().contextOrgId) return;
      guardUnsaved(() => void switchContext(target));
    };
    window.addEventListener('keydown', onKeyDown);
    return () => window.removeEventListener('keydown', onKeyDown);
  }, [openSwitcher]);
}

function NewsDot({ count }: { count: number }) {
  if (count === 0) return null;
  const label = translate('d1.newsElsewhereN', { n: count });
  return <span className="d1-orgbtn-dot" role="img" aria-label={label} title={label} />;
}

export function ContextSwitcher({ onSettings }: { onSettings: () => void }) {
  // 'contexts' means that the menu and its submenu are both open, so the submenu can't be open
  // without the menu.
  const [menu, setMenu] = useState<'closed' | 'open' | 'contexts'>('closed');
  const [creating, setCreating] = useState(false);
  // Undefined in the personal context, and also when the list doesn't contain the current
  // organisation.
  const org = useStore((state) => state.orgs.find(({ id }) => id === state.contextOrgId));
  const { canAdmin } = useOrgRole();
  const inOrg = useStore((state) => state.contextOrgId !== null);
  const profileOrg = useStore((state) => state.profile?.current_org?.name);
  const unreadElsewhere = useStore(newsElsewhere);
  const displayName = useMyDisplayName();
  // If the list lacks the organisation, the name comes from the profile, and failing that an
  // ellipsis holds its place.
  const name = inOrg ? (org?.name ?? profileOrg ?? '…') : translate('org.personal');

  useEffect(() => onCreateOrgRequest(() => setCreating(true)), []);
  // The outer arrow is needed because useState calls a function it is given and keeps the result.
  // The inner function is thus made once and stays the same, as useContextKeys requires.
  const [openSwitcher] = useState(() => () => setMenu('contexts'));
  useContextKeys(openSwitcher);

  // The submenu's handler leaves 'closed' untouched. Otherwise, a submenu that reports its own
  // closing after the menu has closed would set 'open' and bring the menu back.
  return (
    <>
      <Menu
        className="d1-orgmenu"
        open={menu !== 'closed'}
        onOpenChange={(open) => setMenu(open ? 'open' : 'closed')}
        trigger={
          <button
            type="button"
            className="d1-orgbtn"
            data-tour="context"
            aria-label={`${name} · ${translate('nav.switchOrg')}`}
          >
            <span className="d1-orgbtn-mark">
              <OrgMark id={org?.id} name={inOrg ? name : displayName} logo={org?.avatar_url} size={24} />
              <NewsDot count={unreadElsewhere} />
            </span>
            <b title={name}>{name}</b>
            <Icon name="chevronDown" size={14} />
          </button>
        }
      >
        {inOrg && (
          <>
            <MenuItem icon="settings" onSelect={() => openSettings('org')}>
              {translate('d1.orgManage')}
            </MenuItem>
            {canAdmin && (
              <MenuItem icon="userPlus" onSelect={openInviteDialog}>
                {translate('s1.members.invite')}
              </MenuItem>
            )}
            <MenuSeparator />
          </>
        )}
        <SwitchSubmenu
          open={menu === 'contexts'}
          onOpenChange={(open) => setMenu((now) => (now === 'closed' ? now : open ? 'contexts' : 'open'))}
        >
          <ContextList onCreate={() => guardUnsaved(() => setCreating(true))} />
        </SwitchSubmenu>
        <MenuSeparator />
        <MenuItem icon="user" shortcut={shortcutLabel('⌘,')} onSelect={onSettings}>
          {translate('nav.account')}
        </MenuItem>
      </Menu>
      {creating && <CreateOrgDialog onClose={() => setCreating(false)} />}
    </>
  );
}
