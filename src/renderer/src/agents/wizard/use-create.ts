import { showToast } from 'bolm-ui/toast';
import { useEffect, useRef, useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { openDmWithAgent } from '@/store/conversations/channels';
import { closeAgentColumn } from '@/store/panels';
import { awaitPlace } from '@/store/place/late-places';
import { getState } from '@/store/state';
import type { NewAgentPrefill } from '@/store/types';
import { errorText } from '@/ui/errors';
import { runtimeAckRequired } from '@/ui/runtime-ack/runtime-ack';
import { useIsMounted } from '@/ui/use-is-mounted';
import { toastFailure } from '@/ui/use-request';
import {
  type Creation,
  createAgentFromWizard,
  deleteCreatedAgent,
  showNewAgent,
  switchOnModules,
} from './create-agent';
import type { WizardDraft } from './draft';

interface CreateOptions {
  draft: WizardDraft;
  setup: NewAgentPrefill['setup'];
  creation: Creation;
  /** Whether the person is being asked about discarding the agent. The wizard stays open until they have answered. */
  asking: boolean;
}

/**
 * Creates the agent and opens its conversation, unless the person has turned to something else. A retry continues where
 * the failed attempt stopped.
 */
export function useCreate({ draft, setup, creation, asking }: CreateOptions) {
  const [creating, setCreating] = useState(false);
  const [failure, setFailure] = useState<string | null>(null);
  /** The runtime that the organisation must confirm before the agent can be created. */
  const [unconfirmed, setUnconfirmed] = useState<string | null>(null);
  const [made, setMade] = useState<string | null>(null);
  const isShown = useIsMounted();

  const isAwaited = useRef((): boolean => true);
  const busy = useRef(false);
  const create = async () => {
    if (busy.current) return;
    busy.current = true;
    isAwaited.current = awaitPlace();
    setCreating(true);
    setFailure(null);
    const { contextOrgId } = getState();
    try {
      const agentId = await createAgentFromWizard(draft, creation, setup);
      const off = await switchOnModules(agentId, draft.modules, setup !== undefined);
      if (off.length > 0) {
        const { moduleNames } = getState();
        const names = off.map((id) => moduleNames[id] ?? id).join(', ');
        showToast({ tone: 'error', title: translate('ac.new.modsOff'), description: names });
      }
      await showNewAgent(agentId, draft, contextOrgId);
      if (creation.discarded) await deleteCreatedAgent(creation);
      // Open the new agent's conversation only if the wizard is still open.
      else if (isShown()) setMade(agentId);
    } catch (reason) {
      if (creation.discarded) return deleteCreatedAgent(creation);
      // Only an organisation can confirm a runtime.
      const ack = getState().contextOrgId !== null && runtimeAckRequired(reason);
      if (!isShown()) {
        toastFailure('ac.new.failed', reason);
      } else if (ack) setUnconfirmed(ack.runtime || draft.runtime);
      else setFailure(errorText(reason));
      busy.current = false;
      setCreating(false);
    }
  };
  useEffect(() => {
    if (!made || asking) return;
    const goes = isAwaited.current();
    closeAgentColumn();
    if (goes) void openDmWithAgent(made);
  }, [made, asking]);

  const discard = () => {
    creation.discarded = true;
    closeAgentColumn();
    // A creation that is still running deletes the agent itself when it is done.
    if (!busy.current || made) void deleteCreatedAgent(creation);
  };
  return { create, discard, creating, failure, unconfirmed, setUnconfirmed };
}
