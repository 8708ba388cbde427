/*
 * Shows one row for each module or group of alternatives, with its icons, names, whether it is
 * required, and a badge for its connection.
 */
import { StatusChip } from 'bolm-ui/badge';
import { Group } from 'bolm-ui/group';
import { ListRow } from 'bolm-ui/list-row';
import type { ReactNode } from 'react';
import { translate } from '@/lib/texts/translate';
import { ModuleIcon } from '@/ui/module-icon';
import type { TemplateModuleRow } from './catalog';
import { useModuleName } from './use-module-name';

/**
 * An unknown connection gets no badge, so that it isn't reported as missing. A missing module is a
 * warning only if the agent requires it.
 */
const badgeOf = ({ connected, required }: TemplateModuleRow) => {
  if (connected === null) return undefined;
  if (connected) return <StatusChip tone="accent">{translate('agentInstall.connected')}</StatusChip>;
  return <StatusChip tone={required ? 'warn' : 'neutral'}>{translate('agentInstall.missing')}</StatusChip>;
};

interface TemplateModulesProps {
  rows: readonly TemplateModuleRow[];
  /**
   * Shown below the list, and so left out along with it when the template uses no modules.
   */
  children?: ReactNode;
}

/** Lists the modules that the agent uses, and whether they are connected. */
export function TemplateModules({ rows, children }: TemplateModulesProps) {
  // Called before the early return, because hooks must run in the same order on every render.
  const moduleName = useModuleName();
  if (rows.length === 0) return null;
  return (
    <section className="install-modules">
      <h3>{translate('agentInstall.modules')}</h3>
      <Group look="card">
        {rows.map((row) => (
          <ListRow
            key={row.modules.join()}
            variant="item"
            look="card"
            lead={
              <span className="install-icons">
                {row.modules.map((name) => (
                  <ModuleIcon key={name} name={name} size={18} />
                ))}
              </span>
            }
            title={row.modules.map(moduleName).join(` ${translate('agentInstall.or')} `)}
            sub={translate(row.required ? 'agentInstall.required' : 'agentInstall.optional')}
            end={badgeOf(row)}
          />
        ))}
      </Group>
      {children}
    </section>
  );
}
