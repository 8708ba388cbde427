/*
 * Turns a module record into label and value pairs for the facts list in the side panel. The auth
 * row is there for each module, and the others are added in a fixed order when the record has the
 * data for them.
 */
import type { ModuleRecord } from '@/lib/records/modules';
import { translate } from '@/lib/texts/translate';
import { formatRelative } from '@/ui/dates';

/** Returns facts about a module's connection, each with its label. */
export function moduleFacts({ auth, connected, source, check, privacy_notice: notice }: ModuleRecord) {
  const rows: [string, string][] = [[translate('arm.fact.auth'), translate(`modmgr.auth.${auth}`)]];
  if (connected && source) rows.push([translate('arm.fact.source'), translate(`arm.source.${source}`)]);
  if (check?.ok) {
    const when = formatRelative(check.checked_at);
    rows.push([
      translate('arm.fact.checked'),
      translate('arm.checkedOk', { when, ms: check.duration_ms ?? 0 }),
    ]);
  }
  // Taken from the check whether or not it succeeded. A count of 0 leaves the row out, just like a
  // missing one.
  const tools = check?.tools_count;
  if (tools) rows.push([translate('arm.fact.tools'), translate('arm.toolsN', { n: tools })]);
  if (notice?.provider) rows.push([translate('arm.fact.provider'), notice.provider.name]);
  return rows;
}
