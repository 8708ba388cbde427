/*
 * Keeps the version history of an agent's instructions up to date and carries out decisions about
 * it. The list is loaded for the agent, and again after a page event or a decision. New
 * instructions go to the caller through a callback, while the versions themselves always come from
 * the service. One decision runs at a time, and `deciding` tells the views which one.
 */
import { showToast } from 'bolm-ui/toast';
import { useEffect, useState } from 'react';
import type { InstructionVersion } from '@/lib/api/agents';
import { toApiError } from '@/lib/api/api-error';
import { onPageEvent } from '@/lib/page-events';
import { hasText, translate } from '@/lib/texts/translate';
import type { InstructionAction } from '@/rules/instruction-actions';
import { getApi } from '@/store/state';
import { useLoad } from '@/ui/use-load';
import { toastFailure } from '@/ui/use-request';

export interface Deciding {
  versionId: string;
  action: InstructionAction;
}

/** Calls `onChange` when an agent's instructions may have been changed elsewhere or by the agent itself. */
export function useInstructionChanges(agentId: string, onChange: () => unknown): void {
  // The subscription is renewed whenever `onChange` is a different function, so callers should
  // pass a stable one.
  useEffect(
    () =>
      onPageEvent('bolm-instructions', (changed) => {
        // An event that names no agent may concern any of them, so it counts as a change too.
        if (!changed || changed === agentId) onChange();
      }),
    [agentId, onChange],
  );
}

/** Loads the versions of an agent's instructions. `decide` accepts, rejects or reverts one of them. */
export function useInstructionVersions(agentId: string, onInstructions: (instructions: string) => void) {
  const [versions, setVersions] = useState<InstructionVersion[] | null>(null);
  const [failed, setFailed] = useState(false);
  const [deciding, setDeciding] = useState<Deciding | null>(null);

  const { load } = useLoad(agentId, async (isLatest) => {
    try {
      const answer = await getApi()!.listInstructionVersions(agentId);
      // An answer to an outdated request is dropped, otherwise it could overwrite the versions
      // loaded after it.
      if (!isLatest()) return;
      setVersions(answer);
      setFailed(false);
    } catch (failure) {
      if (!isLatest()) return;
      // If the versions are missing, the list is empty rather than failed. After other errors,
      // versions loaded earlier stay in the state.
      if (toApiError(failure).isMissing) setVersions([]);
      else setFailed(true);
    }
  });

  useInstructionChanges(agentId, load);

  const decide = async (versionId: string, action: InstructionAction) => {
    if (deciding) return;
    setDeciding({ versionId, action });
    try {
      const answer = await getApi()!.decideInstructionVersion(agentId, versionId, action);
      // Rejecting a proposal doesn't change the instructions.
      if (action !== 'reject' && typeof answer?.instructions === 'string')
        onInstructions(answer.instructions);
      // The key is built from the status in the answer, so a status without a text of its own
      // shows no toast.
      const decided = `selfEdit.decided.${answer?.status}`;
      if (hasText(decided)) showToast({ title: translate(decided) });
    } catch (failure) {
      toastFailure('selfEdit.failed', failure);
    } finally {
      setDeciding(null);
      // Loads after a failure as well, because the version may have been decided elsewhere in the
      // meantime.
      void load();
    }
  };
  return { versions, failed, deciding, decide };
}
