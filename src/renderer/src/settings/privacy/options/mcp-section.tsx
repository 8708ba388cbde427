/*
 * Turns the MCP servers in the settings into rows of the shared source list and turns its
 * callbacks back into edits. The list draws the switches; this code supplies texts, state and the
 * lock.
 */
import { Icon } from 'bolm-ui/icon';
import { translate } from '@/lib/texts/translate';
import { ModuleIcon } from '@/ui/module-icon';
import { mcpScope, privacyLockReason, privacyOptionActive } from '../locks';
import type { PrivacySectionProps } from './section-props';
import { SourceList } from './source-list';

/**
 * Handed to the module icon as its fallback, since servers are given no module name.
 */
const plug = (
  <span className="bw-lr-tile">
    <Icon name="plug" />
  </span>
);

export function PrivacyMcpSection({ settings, canEdit, onEdit }: PrivacySectionProps) {
  // Empty parts of the subtitle are filtered out before joining, so a server without an owner
  // shows its host with no stray separator. An edit nests the flag in an object under the server
  // id, unlike modules, which map a name straight to a boolean.
  return (
    <SourceList
      title={translate('privacy.mcp')}
      intro={translate('privacy.mcpIntro')}
      empty={translate('state.privacyMcpHint')}
      sources={settings.mcp_servers.map(({ id, name, host, icon, owner_name, enabled }) => ({
        id,
        lead: <ModuleIcon name={null} icon={icon} size={18} box={32} fallback={plug} />,
        title: name,
        sub: [host, owner_name && translate('privacy.mcpBy', { name: owner_name })]
          .filter(Boolean)
          .join(' · '),
        label: translate('privacy.mcpFor', { name }),
        on: privacyOptionActive(settings, 'mcp', enabled),
      }))}
      scope={mcpScope(settings)}
      lock={privacyLockReason(settings, 'mcp')}
      canEdit={canEdit}
      onChange={(id, enabled) => onEdit({ mcp_servers: { [id]: { enabled } } })}
      onChangeAll={(on) => onEdit({ all_mcp_servers: on })}
    />
  );
}
