import { useCallback, useRef, useState } from 'react';
import type { AgentPatch } from '@/lib/api/agents';
import type { AgentDetail } from '@/lib/records/agents';
import { translate } from '@/lib/texts/translate';
import { updateAgentFields } from '@/store/agent-fields';
import { errorText } from '@/ui/errors';
import { runtimeAckRequired } from '@/ui/runtime-ack/runtime-ack';
import { useToast } from '@/ui/toast-provider';
import type { AgentColumnContext, SaveFields } from './column-context';

/** A page may send triggers without their ids, which the loaded record can't hold. */
const asDetail = ({ triggers: _, ...fields }: AgentPatch): Partial<AgentDetail> => fields;

/** Saves one choice at a time. `saving` are the fields under way: what they are about to be shows at once. */
export function useAgentFieldSaver(
  agentId: string,
  merge: AgentColumnContext['merge'],
  askAck: AgentColumnContext['askAck'],
) {
  const toast = useToast();
  const busy = useRef(false);
  const [saving, setSaving] = useState<Partial<AgentDetail> | null>(null);

  const patch: SaveFields = useCallback(
    async (fields, message, undo) => {
      if (busy.current) return false;
      busy.current = true;
      setSaving(asDetail(fields));
      merge(asDetail(fields));
      const takeBack = async (before: AgentPatch) => {
        merge(asDetail(before));
        try {
          await updateAgentFields(agentId, before);
        } catch (failure) {
          toast.show(errorText(failure), undefined, 'err');
        }
      };
      try {
        await updateAgentFields(agentId, fields);
        toast.show(message, undo && (() => takeBack(undo)));
        return true;
      } catch (failure) {
        if (undo) merge(asDetail(undo));
        const refused = runtimeAckRequired(failure);
        if (refused) {
          askAck(refused.runtime || (fields.runtime ?? ''), () => void patch(fields, message, undo));
        } else {
          toast.show(`${translate('profile.saveFailed')}: ${errorText(failure)}`, undefined, 'err');
        }
        return false;
      } finally {
        busy.current = false;
        setSaving(null);
      }
    },
    [agentId, merge, askAck, toast],
  );
  return { patch, saving };
}
