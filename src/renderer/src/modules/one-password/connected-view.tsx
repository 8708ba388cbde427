/*
 * Shows an existing 1Password link as a card with its condition, and lets the person try it out
 * there. For a link through the desktop app, the place from `desktopLinkPlace` drives the rest:
 * pill, tone, explanation and the offer to set it up again. A link through a token has no place,
 * so it gets the `ok` pill and no details on account or vaults. Changing the link is left to the
 * caller, who learns through `onChange` whether it was lost.
 */
import type { OnePasswordState } from '@shared/bolm-bridge';
import { StatusChip } from 'bolm-ui/badge';
import { Button } from 'bolm-ui/button';
import { Icon } from 'bolm-ui/icon';
import { IconButton } from 'bolm-ui/icon-button';
import { Menu, MenuItem } from 'bolm-ui/menu';
import type { ModuleLocalLink, ModuleRecord } from '@/lib/records/modules';
import { translate } from '@/lib/texts/translate';
import { OnePasswordProbe } from './probe';
import { desktopLinkPlace, type Way } from './rules';
import { GoodToKnowNote } from './step';

/**
 * A missing account is left out, but the vaults are always mentioned, with a dash if there are
 * none. Vaults “Team” and “Office” without an account give just the vaults label followed by
 * `Team, Office`.
 */
function summary({ account, vaults = [] }: ModuleLocalLink): string {
  const names = vaults.map(({ title }) => title).join(', ') || '—';
  return [
    ...(account ? [`${translate('op.connected.account')}: ${account}`] : []),
    `${translate('op.connected.vaults')}: ${names}`,
  ].join(' · ');
}

/**
 * The place is used as an index here, so each one that `desktopLinkPlace` can return needs an
 * entry.
 */
const PLACE_TEXTS = {
  here: 'op.connected.here',
  hereOffline: 'op.connected.offline',
  lostHere: 'op.connected.lostHere',
  otherUser: 'op.connected.otherUser',
  elsewhere: 'op.connected.elsewhere',
} as const;

interface ConnectedViewProps {
  m: ModuleRecord;
  local: ModuleLocalLink & { way: Way };
  state: OnePasswordState | undefined;
  disabled: boolean;
  /** Opens the setup, to restore a lost connection or to change between app and token. */
  onChange: (lost: boolean) => void;
}

/** Shows how agents reach 1Password, and whether that works at the moment. */
export function ConnectedView({ m, local, state, disabled, onChange }: ConnectedViewProps) {
  const isDesktop = local.way === 'desktop';
  const place = isDesktop ? desktopLinkPlace(local, state) : null;
  // A lost link replaces the menu with the button for a new setup, so one way into the setup is
  // shown at a time.
  const lost = place === 'lostHere' || place === 'otherUser';
  // If the link runs through another computer, the state of this one says nothing about it, so the
  // module's own status decides.
  const offline = place === 'hereOffline' || (place === 'elsewhere' && m.status === 'error');
  const pill = lost ? 'lost' : offline ? 'offline' : 'ok';
  const tone = pill === 'ok' ? 'ok' : 'warn';
  // With `||`, an empty device name is replaced too, not just a missing one.
  const device = local.device_name || 'Computer';
  return (
    <>
      <section className="op-card">
        <div className="op-card-head">
          <span className="op-card-icon" data-tone={tone}>
            <Icon name={isDesktop ? 'monitor' : 'key'} size={18} />
          </span>
          <h3>{translate(isDesktop ? 'op.card.desktop' : 'op.card.token', { device })}</h3>
          <StatusChip tone={tone}>{translate(`op.pill.${pill}`)}</StatusChip>
          {!lost && (
            <Menu
              align="end"
              trigger={
                <IconButton
                  icon="more"
                  label={translate('modmgr.more', { name: m.display_name })}
                  size="sm"
                />
              }
            >
              <MenuItem icon="swap" onSelect={() => onChange(false)}>
                {translate('op.change')}
              </MenuItem>
            </Menu>
          )}
        </div>
        {place && (
          <>
            <p>{summary(local)}</p>
            <p data-tone={tone}>{translate(PLACE_TEXTS[place], { device })}</p>
          </>
        )}
        {lost && (
          <Button variant="primary" onClick={() => onChange(true)}>
            {translate('op.setupAgain')}
          </Button>
        )}
        <div className="op-card-probe">
          <h4>{translate('op.probe.title')}</h4>
          <p>{translate('op.probe.text')}</p>
          <OnePasswordProbe module={m.module_name} disabled={disabled} quiet />
        </div>
      </section>
      <GoodToKnowNote way={local.way} />
    </>
  );
}
