/*
 * Provides overview rows for schedules, keys and modules, each of which gets its value from its
 * own hook. While a value is loading, the row is already there with an empty value, so "none"
 * appears only once that is known.
 */
import type { Agent } from '@/lib/records/agents';
import { translate } from '@/lib/texts/translate';
import { useCol } from '../column/column-context';
import { useAgentSshKey } from '../keys/use-agent-ssh-key';
import { useModulesInUse } from '../modules/use-agent-connections';
import { splitSchedules } from '../schedules/triggers';
import { scheduleTitle } from '../schedules/words';
import { PageRow } from './page-row';

/** Rows with values that the list of agents doesn't include. They stay empty until the values are loaded. */

export function SchedulesRow() {
  const { detail } = useCol();
  const { mine, agent } = splitSchedules(detail?.triggers);
  const all = [...mine, ...agent];
  // Prefers the first schedule that isn't explicitly off, and one without `is_active` counts as
  // on. If all are off, the first one stands in.
  const shown = all.find((schedule) => schedule.is_active !== false) ?? all[0];
  let value = detail && translate('ac.none');
  if (shown) {
    const summary = scheduleTitle(shown);
    // With three schedules the row reads "3 · " and the title of the chosen one. The count
    // includes those that are off.
    value = all.length > 1 ? `${all.length} · ${summary}` : summary;
  }
  return <PageRow page="schedules" icon="clock" value={value} />;
}

export function KeysRow({ agent }: { agent: Agent }) {
  const { info, missing } = useAgentSshKey(agent.id);
  if (missing) return null;
  const places = info?.ssh_key?.registrations.length ?? 0;
  // Three outcomes: the number of places if the key is registered somewhere, 'SSH' if the info is
  // loaded without registrations, and no value while it is still loading.
  const value = places > 0 ? translate('ac.keys.atN', { n: places }) : info && 'SSH';
  return <PageRow page="keys" icon="key" label={translate('ac.page.keysShort')} value={value} />;
}

export const ModulesRow = ({ agentId }: { agentId: string }) => (
  <PageRow page="modules" icon="plug" {...useModulesInUse(agentId)} />
);
