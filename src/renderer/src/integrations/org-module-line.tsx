/*
 * Draws one row of an organisation's module list: icon, name with category, a short info text and
 * either a switch or a plain on/off word. The row keeps no state. It derives what it shows from
 * the module record and reports clicks through `onSwitch` and `onConsent`, so the parent makes the
 * requests and passes the new record back in.
 */
import { Button } from 'bolm-ui/button';
import { noticeDecision, privacyStatusRows } from 'bolm-ui/privacy/notice';
import { Switch } from 'bolm-ui/switch';
import { Tooltip } from 'bolm-ui/tooltip';
import type { ModuleRecord } from '@/lib/records/modules';
import { translate } from '@/lib/texts/translate';
import { ModuleLeadIcon } from '@/modules/module-lead-icon';
import { privacyNoticeLabels } from '@/modules/notice-labels';
import { categoryLabel, joinNames } from '@/ui/module-status';
import { SettingsLine } from '@/ui/settings-rows';
import './texts';
import './org-modules.css';

/**
 * One agent gives its name and three agents give the count text with `n` = 3. An inactive or
 * unused module gives an empty string, for which the row renders no element.
 */
function infoText(module: ModuleRecord, noticeMissing: boolean): string {
  const { org_active, agents } = module;
  if (noticeMissing) return privacyNoticeLabels().missing;
  if (!org_active || agents.length === 0) return '';
  return agents.length === 1 ? agents[0]!.name : translate('arm.set.usedN', { n: agents.length });
}

interface ModuleLineProps {
  module: ModuleRecord;
  org: string;
  canManage: boolean;
  busy: boolean;
  onSwitch: (on: boolean) => void;
  onConsent: () => void;
}

export function ModuleLine({ module, org, canManage, busy, onSwitch, onConsent }: ModuleLineProps) {
  const { display_name: name, category, agents, org_active = false } = module;
  // Checked only while the module is inactive. Because a missing notice disables the switch,
  // checking it for an active module too would make switching that one off impossible.
  const noticeMissing = !org_active && noticeDecision(module, 'org') === 'missing';
  const openConsent =
    canManage && org_active
      ? privacyStatusRows(module, { canManage, inOrg: true, org }, privacyNoticeLabels()).find(
          ({ needs, ctx }) => needs && ctx === 'org',
        )
      : undefined;
  const info = infoText(module, noticeMissing);
  // From two agents on, the row itself shows only a count, so the tooltip is where their names
  // appear.
  const usedBy = org_active && agents.length ? translate('modmgr.usedBy', { names: joinNames(agents) }) : '';
  return (
    <SettingsLine
      lead={<ModuleLeadIcon module={module} />}
      title={
        <Tooltip label={usedBy}>
          <span>
            {name}
            {category && <small>{categoryLabel(category)}</small>}
          </span>
        </Tooltip>
      }
      end={
        <>
          {info && <span className="org-module-info">{info}</span>}
          {openConsent && (
            <Button size="sm" variant="ghost" onClick={onConsent}>
              {openConsent.action}
            </Button>
          )}
          {canManage ? (
            <Switch
              on={org_active}
              disabled={busy || noticeMissing}
              label={translate('arm.set.allow', { name })}
              onChange={onSwitch}
            />
          ) : (
            translate(org_active ? 'arm.set.on' : 'arm.set.off')
          )}
        </>
      }
    />
  );
}
