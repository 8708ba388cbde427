import { useCallback, useMemo, useRef, useState } from 'react';
import type { AgentPatch } from '@/lib/api/agents';
import { toApiError } from '@/lib/api/api-error';
import type { AgentDetail } from '@/lib/records/agents';
import { updateAgentFields } from '@/store/agents/agent-fields';
import { getApi } from '@/store/state';
import { DEVICE_ACCESS_AREAS } from '@/ui/device-access/device-areas';
import { errorText } from '@/ui/errors';
import { runtimeAckRequired } from '@/ui/runtime-ack/runtime-ack';
import { useToast } from '@/ui/toast-provider';
import { useIsMounted } from '@/ui/use-is-mounted';
import type { AgentColumnContext, SaveFields } from './column-context';

/** Leaves out the triggers: they are sent without the ids that the loaded record needs. */
const asDetail = ({ triggers: _, ...fields }: AgentPatch): Partial<AgentDetail> => fields;

/** Applies a change of device areas to the latest stored list, so that changes to other areas aren't overwritten. */
async function areasOverNewest(
  agentId: string,
  was: string[],
  next: string[],
  org?: string | null,
): Promise<string[]> {
  const now = (await getApi()!.getAgent(agentId, org)).device_access ?? was;
  return DEVICE_ACCESS_AREAS.filter((area) =>
    (next.includes(area) === was.includes(area) ? now : next).includes(area),
  );
}

/** Saves choices one after another. `saving` holds the pending ones, so that they can be shown immediately. */
export function useAgentFieldSaver(
  agentId: string,
  merge: AgentColumnContext['merge'],
  askAck: AgentColumnContext['askAck'],
) {
  const toast = useToast();
  const isOpen = useIsMounted();
  const last = useRef<Promise<boolean> | null>(null);
  const [pending, setPending] = useState<readonly Partial<AgentDetail>[]>([]);
  const saving = useMemo<Partial<AgentDetail> | null>(
    () => (pending.length > 0 ? Object.assign({}, ...pending) : null),
    [pending],
  );

  /**
   * `was` holds the values that the person saw before. Resolves to false if they were never stored, because the choice
   * before this one failed.
   */
  const store = useCallback(
    async (fields: AgentPatch, was?: AgentPatch): Promise<boolean> => {
      const shown = asDetail(fields);
      setPending((now) => [...now, shown]);
      const before = last.current;
      // The person may switch to another organisation while the choice waits.
      const org = getApi()!.bolmOrg;
      const save = async () => {
        const wasStored = !before || (await before.then(() => true).catch(() => false));
        const [from, to] = [was?.device_access, fields.device_access];
        const sent =
          from && to ? { ...fields, device_access: await areasOverNewest(agentId, from, to, org) } : fields;
        await updateAgentFields(agentId, sent, org);
        merge(asDetail(sent));
        return wasStored;
      };
      const own = save();
      last.current = own;
      try {
        return await own;
      } finally {
        setPending((now) => now.filter((each) => each !== shown));
        if (last.current === own) last.current = null;
      }
    },
    [agentId, merge],
  );

  const patch: SaveFields = useCallback(
    async (fields, message, undo) => {
      const takeBack = async (before: AgentPatch) => {
        try {
          await store(before, fields);
        } catch (failure) {
          toast.show(errorText(failure), undefined, 'err', toApiError(failure).request);
        }
      };
      try {
        const canUndo = await store(fields, undo);
        // Only the last of several pending changes can be undone.
        if (!last.current) toast.show(message, undo && canUndo ? () => takeBack(undo) : undefined);
        return true;
      } catch (failure) {
        // The organisation can only be asked to confirm a runtime while the column is open.
        const refused = isOpen() ? runtimeAckRequired(failure) : null;
        if (refused) {
          askAck(refused.runtime || (fields.runtime ?? ''), () => void patch(fields, message, undo));
        } else toast.showFailure('profile.saveFailed', failure);
        return false;
      }
    },
    [store, askAck, toast, isOpen],
  );
  return { patch, saving };
}
