import { useCallback, useEffect, useRef, useState } from 'react';
import { onOpenSetupFlow, type SetupFlowRequest } from '@/agents/setup/open-setup-flow';
import type { SetupFlow } from '@/lib/records/setup';
import { openAgentPage } from '@/store/panels';
import { leaveColumnForm } from '@/store/place/column-form';
import { getState, subscribeStore, useStore } from '@/store/state';
import { lazyView } from '@/ui/lazy-view';
import { openSettings } from '@/ui/window-events';

/** For each setup step: how its screen opens, and whether the step ends when the column or the settings close. */
const PLACES: Record<
  string,
  { closes: 'column' | 'settings'; open: (flow: SetupFlow, stay: () => void) => void }
> = {
  agent_mailbox: {
    closes: 'column',
    open: ({ agent_id: id }, stay) => leaveColumnForm(() => openAgentPage(id!, 'mail-setup'), stay),
  },
  runtime_connect: { closes: 'settings', open: () => openSettings('runtimes') },
};

/** The setup screens that open as a dialog. */
const DIALOGS = ['module_connect', 'privacy_settings'];

const ModuleSettingsDialog = lazyView(
  async () => (await import('@/modules/module-settings-dialog')).ModuleSettingsDialog,
);
const PrivacyQuickSetup = lazyView(
  async () => (await import('@/settings/privacy/quick-setup/quick-setup-dialog')).PrivacyQuickSetupDialog,
);

/** Calls `left` when the column or the settings close, or change to something that the step doesn't need. */
function useLeft(shown: string | null, needed: string | undefined, left: () => void): void {
  const before = useRef(shown);
  useEffect(() => {
    if (before.current !== shown && (shown === null || shown !== needed)) left();
    before.current = shown;
  });
}

/** Calls `added` when the agent has a new working mailbox. The step is then done, even if the column stays open. */
function useNewMailbox(agentId: string | undefined, added: () => void): void {
  useEffect(() => {
    if (agentId === undefined) return;
    const count = () =>
      getState()
        .agents.find(({ id }) => id === agentId)
        ?.mailboxes?.filter(({ state }) => state !== 'error').length ?? 0;
    const before = count();
    return subscribeStore(() => {
      if (count() > before) added();
    });
  }, [agentId, added]);
}

/** Opens the screen that a suggested setup step needs, and notifies the step's card when the person has closed it. */
export function SetupFlows() {
  const [flow, setFlow] = useState<SetupFlowRequest | null>(null);
  /** Whether the person has continued from the dialog to the settings. */
  const [inSettings, setInSettings] = useState(false);
  const running = useRef<SetupFlowRequest | null>(null);
  const end = useCallback(() => {
    running.current?.done();
    running.current = null;
    setFlow(null);
  }, []);
  useEffect(
    () =>
      onOpenSetupFlow((request) => {
        // The previous step ends here, so its card checks what the person has done so far.
        running.current?.done();
        running.current = request;
        setFlow(request);
        setInSettings(false);
        const { screen, agent_id: agentId } = request.open;
        if (screen === 'agent_mailbox' && !agentId) end();
        else if (Object.hasOwn(PLACES, screen))
          PLACES[screen]!.open(request.open, () => running.current === request && end());
        else if (!DIALOGS.includes(screen)) end();
      }),
    [end],
  );
  const closes = inSettings ? 'settings' : flow && PLACES[flow.open.screen]?.closes;
  const column = useStore(({ agentCol }) => agentCol && (agentCol.kind === 'agent' ? agentCol.id : 'new'));
  const settings = useStore((state) => state.settingsOpen && 'open');
  useLeft(column, flow?.open.agent_id, () => closes === 'column' && end());
  useLeft(settings, 'open', () => closes === 'settings' && end());
  useNewMailbox(flow?.open.screen === 'agent_mailbox' ? flow.open.agent_id : undefined, end);

  if (flow?.open.screen === 'privacy_settings' && !inSettings) {
    return (
      <PrivacyQuickSetup
        named={flow.open.org_id ?? undefined}
        onClose={end}
        onAllSettings={() => {
          setInSettings(true);
          openSettings('privacy');
        }}
      />
    );
  }
  if (flow?.open.screen !== 'module_connect') return null;
  const { module = '' } = flow.open;
  return <ModuleSettingsDialog key={module} name={module} onClose={end} />;
}
