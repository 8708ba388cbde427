import type { InstructionVersion } from '@/lib/api/agents';
import type { InstructionAction } from '@/rules/instruction-actions';

export type VersionState = 'current' | 'applied' | 'proposed' | 'rejected' | 'reverted';

export interface VersionRow {
  version: InstructionVersion;
  by: 'agent' | 'me';
  state: VersionState;
  /** Why the version was created. Empty if it reverted another one. */
  reason: string;
  isRevert: boolean;
  actions: InstructionAction[];
}

/** Returns the id of the version that was reverted, if a version's reason says so. */
const revertedVersionId = (reason: string | null | undefined): string | null =>
  /^revert:\s*(\S+)/.exec(reason?.trim() ?? '')?.[1] ?? null;

function actionsOf(by: VersionRow['by'], state: VersionState): InstructionAction[] {
  if (state === 'proposed') return ['reject', 'accept'];
  return by === 'agent' && (state === 'current' || state === 'applied') ? ['revert'] : [];
}

/** Returns a row for each version. The newest must come first: the first applied version counts as the current one. */
export function instructionVersionRows(versions: readonly InstructionVersion[]): VersionRow[] {
  const reverted = new Set(versions.map((version) => revertedVersionId(version.reason)));
  let newerApplied = false;
  return versions.map((version) => {
    const by = version.author_type === 'agent' ? 'agent' : 'me';
    let state: VersionState = newerApplied ? 'applied' : 'current';
    if (version.status !== 'applied') state = version.status;
    else if (reverted.has(version.id)) state = 'reverted';
    newerApplied ||= version.status === 'applied';
    const isRevert = revertedVersionId(version.reason) !== null;
    return {
      version,
      by,
      state,
      reason: isRevert ? '' : (version.reason?.trim() ?? ''),
      isRevert,
      actions: actionsOf(by, state),
    };
  });
}
