/*
 * Renders two parts of the side panel: the head with icon, name and connection state, and the list
 * of agents that use the module. Both draw straight from the record and keep no state.
 */
import { Icon } from 'bolm-ui/icon';
import type { ModuleRecord } from '@/lib/records/modules';
import { hasText, translate } from '@/lib/texts/translate';
import { ModuleLeadIcon } from '@/modules/module-lead-icon';
import { openAgentPage } from '@/store/panels';
import { AgentAvatar } from '@/ui/agent-avatar';
import { AreaEmptyLine, AreaSectionHead } from '@/ui/area/area-lines';
import { AreaRow } from '@/ui/area/area-row';
import { formatShortDate } from '@/ui/dates';
import { moduleConnectionPill, StatusPill } from '@/ui/module-status';

export function ModuleHero({ module, testing }: { module: ModuleRecord; testing: boolean }) {
  const { status, connected } = module;
  // The date of the last update is shown as the start of the connection, so it makes sense only
  // while connected. An empty string hides it.
  const since = connected ? formatShortDate(module.updated_at) : '';
  const plain = status === 'not_activated' ? 'arm.notAllowed' : `modmgr.status.${status}`;
  // The connection pill wins if there is one. Otherwise the plain status text is used, and hasText
  // makes sure that a status without a text gives an empty pill and not a failed lookup.
  const pill = moduleConnectionPill(module, testing) ?? { text: hasText(plain) ? translate(plain) : '' };
  return (
    <div className="arm-hero">
      <ModuleLeadIcon module={module} size={40} />
      <div>
        <h3>{module.display_name}</h3>
        <span role="status">
          <StatusPill s={pill} />
        </span>
        {since && <small> · {translate('arm.since', { date: since })}</small>}
      </div>
    </div>
  );
}

/**
 * Zero agents become an undefined count, so the heading shows no number and the empty line below
 * says it in words.
 */
export const UsedBy = ({ agents }: Pick<ModuleRecord, 'agents'>) => (
  <div>
    <AreaSectionHead n={agents.length || undefined}>{translate('arm.usedBy')}</AreaSectionHead>
    {agents.length === 0 && <AreaEmptyLine>{translate('arm.usedByNone')}</AreaEmptyLine>}
    {agents.map(({ id, name }) => (
      <AreaRow
        key={id}
        tight
        lead={<AgentAvatar agentId={id} size={22} still />}
        title={name}
        end={<Icon name="chevronRight" size={14} />}
        onOpen={() => openAgentPage(id, 'modules')}
      />
    ))}
  </div>
);
