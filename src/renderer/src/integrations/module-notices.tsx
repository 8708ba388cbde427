/*
 * Draws two notices for the modules list: a bar about failing modules and a line that counts those
 * the organisation hasn't allowed. Both return null when there is nothing to say, so the list can
 * render them without checking first.
 */
import { Icon } from 'bolm-ui/icon';
import type { ModuleRecord } from '@/lib/records/modules';
import { translate } from '@/lib/texts/translate';
import { useOrgModuleRights } from '@/modules/org-module-rights';
import { AreaErrorBar } from '@/ui/area/area-states';
import { joinNames, moduleFailureText } from '@/ui/module-status';
import { openSettings } from '@/ui/window-events';

interface BrokenBannerProps {
  broken: ModuleRecord[];
  onConnect: (module: ModuleRecord) => void;
}

/** Offers to reconnect the first broken module. The next one follows once that is repaired. */
export function BrokenBanner({ broken, onConnect }: BrokenBannerProps) {
  const [first, ...others] = broken;
  if (!first) return null;
  const { display_name: name, agents } = first;
  const hit = agents.length === 1 ? 'arm.brokenAgent' : 'arm.brokenAgents';
  // Parts that don't apply are false and are filtered out before joining. With three broken
  // modules the last part gets n = 2, because the one named in the first part isn't counted again.
  const text = [
    translate('arm.broken', { name, why: moduleFailureText(first) }),
    agents.length > 0 && translate(hit, { names: joinNames(agents) }),
    others.length > 0 && translate('arm.brokenMore', { n: others.length }),
  ];
  return (
    <AreaErrorBar action={translate('modmgr.reconnect')} onAction={() => onConnect(first)}>
      {text.filter(Boolean).join(' ')}
    </AreaErrorBar>
  );
}

export function LockedLine({ n }: { n: number }) {
  // The line needs an organisation and at least one locked module. Those who can manage modules
  // get a button to the settings, others get plain text.
  const { orgId, orgName: org, canManage } = useOrgModuleRights();
  if (!orgId || n === 0) return null;
  return (
    <p className="arm-locked">
      <Icon name="lock" size={14} />
      <span>
        {translate('arm.lockedN', { n, org })}{' '}
        {canManage ? (
          <button type="button" className="ar-inline" onClick={() => openSettings('modules')}>
            {translate('arm.lockedAdmin')}
          </button>
        ) : (
          translate('arm.lockedMember')
        )}
      </span>
    </p>
  );
}
