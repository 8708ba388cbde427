/*
 * Shows the switch for the agent's own screen and, after it is switched off, asks whether the
 * stored logins should be deleted too. Switching off and deleting are separate requests: `change`
 * saves the setting, and `forget` runs only if the person confirms the dialog.
 */
import { useState } from 'react';
import type { Agent } from '@/lib/records/agents';
import { translate } from '@/lib/texts/translate';
import { getApi } from '@/store/state';
import { ConfirmDialog } from '@/ui/confirm-dialog';
import { PaneGroup, PaneSection, SwitchRow } from '@/ui/pane-rows';
import { useToast } from '@/ui/toast-provider';
import { useCol } from '../column/column-context';

interface ScreenAccessProps {
  agent: Agent;
  on: boolean;
  /** Whether the agent can have its own screen. With an external runtime, only if its "Workshop" is switched on. */
  allowed: boolean;
}

/** Switches the agent's own screen on or off. Its browser stays signed in until the logins are deleted. */
export function ScreenAccess({ agent: { id, name }, on, allowed }: ScreenAccessProps) {
  const { patch } = useCol();
  const toast = useToast();
  // The dialog also requires `on` to be false, so it disappears if the screen is switched on again
  // before the person answers.
  const [asking, setAsking] = useState(false);
  const change = async (next: boolean) => {
    const saved = await patch({ desktop_access: next }, translate(next ? 'ac.screenOn' : 'ac.screenOff'), {
      desktop_access: on,
    });
    // The question comes only after a successful save. If saving fails, the screen is still in
    // use, and deleting its logins would make no sense.
    if (saved && !next) setAsking(true);
  };
  const forget = async () => {
    // Closed before the request starts, so it can't be confirmed twice. A failure is therefore
    // reported as a toast.
    setAsking(false);
    try {
      await getApi()!.deleteScreenProfile(id);
    } catch (failure) {
      toast.showFailure('screen.forgetFailed', failure);
    }
  };
  return (
    <PaneSection title={translate('screen.switchTitle')}>
      <PaneGroup>
        <SwitchRow
          title={translate('screen.switchTitle')}
          label={translate('screen.switchTitle')}
          sub={translate(allowed ? 'screen.switchDesc' : 'screen.switchNeedsWorkshop')}
          on={on && allowed}
          disabled={!allowed}
          onChange={(next) => void change(next)}
        />
      </PaneGroup>
      {asking && !on && (
        <ConfirmDialog
          mark="monitor"
          title={translate('screen.forgetTitle')}
          confirm={translate('screen.forgetConfirm')}
          cancel={translate('screen.forgetKeep')}
          onClose={() => setAsking(false)}
          onConfirm={() => void forget()}
        >
          {translate('screen.forgetText', { name })}
        </ConfirmDialog>
      )}
    </PaneSection>
  );
}
