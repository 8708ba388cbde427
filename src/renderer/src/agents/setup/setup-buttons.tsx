/*
 * Shows the buttons of a setup action, which depend on whether the person can still decide it. If
 * not, one button at most leads to the agent or channel that resulted. Otherwise, the person can
 * adjust, postpone or accept it, and `running` from the shared `setup` object keeps them from
 * starting a second request while one is under way.
 */
import { Button } from 'bolm-ui/button';
import { ConsentButton } from 'bolm-ui/consent-button';
import type { SetupAction } from '@/lib/records/setup';
import { translate } from '@/lib/texts/translate';
import { openChannel } from '@/store/conversations/channels';
import { openAgentColumn } from '@/store/panels';
import { setupActionEditable, setupActionTarget } from '@/store/sending/setup-actions';
import { setupActionButtonKey } from './card-state';
import type { useSetupAction } from './use-setup-action';

interface SetupButtonsProps {
  action: SetupAction;
  /** Whether the person can accept or dismiss the action. Otherwise, there is only a button that opens its result. */
  actionable: boolean;
  setup: ReturnType<typeof useSetupAction>;
  /**
   * Supplied by the card, because adjusting a new agent opens a panel instead of the fields.
   */
  adjust: () => void;
}

export function SetupButtons({ action, actionable, setup, adjust }: SetupButtonsProps) {
  // A hint means that the last attempt to accept didn't finish the step, so the main button then
  // offers a retry.
  const { running, hint, open } = setup;
  if (!actionable) {
    const target = setupActionTarget(action);
    if (!target) return null;
    const isAgent = target.kind === 'agent';
    return (
      <Button
        size="sm"
        variant="ghost"
        iconEnd="chevronRight"
        onClick={() => (isAgent ? openAgentColumn(target.id) : openChannel(target.id))}
      >
        {translate(isAgent ? 'setupCard.openAgent' : 'setupCard.openChannel')}
      </Button>
    );
  }
  // The fields of a new organisation are open from the start, so it needs no button to show or
  // hide them.
  const adjustable = setupActionEditable(action).length > 0 && action.type !== 'create_org';
  return (
    <>
      {adjustable && (
        <Button size="sm" variant="ghost" disabled={running !== null} onClick={adjust}>
          {translate(open ? 'setupCard.editDone' : 'setupCard.edit')}
        </Button>
      )}
      <Button
        size="sm"
        loading={running === 'dismiss'}
        disabled={running === 'accept'}
        onClick={setup.dismiss}
      >
        {translate('setupCard.later')}
      </Button>
      <ConsentButton
        about={JSON.stringify(action.params)}
        size="sm"
        variant="primary"
        loading={running === 'accept'}
        disabled={running === 'dismiss'}
        onClick={setup.accept}
      >
        {translate(hint ? 'setupCard.retry' : setupActionButtonKey(action.type))}
      </ConsentButton>
    </>
  );
}
