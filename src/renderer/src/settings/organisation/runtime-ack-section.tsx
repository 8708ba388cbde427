/*
 * Shows the acknowledgement of an organisation with its text and state, and offers the action that
 * the viewer may take. useRuntimeAck loads the record, and both confirming and revoking hand their
 * result to its `update`, so the section changes without another load. Confirming happens directly
 * on the button, while revoking first asks in a dialog. The two report failures differently:
 * confirming in a banner below the card, revoking in a toast.
 */
import { Button } from 'bolm-ui/button';
import { ConsentButton } from 'bolm-ui/consent-button';
import { showToast } from 'bolm-ui/toast';
import { useState } from 'react';
import type { RuntimeAck } from '@/lib/api/organisations';
import { translate } from '@/lib/texts/translate';
import { getApi } from '@/store/state';
import { ConfirmDialog } from '@/ui/confirm-dialog';
import { formatNumericDate } from '@/ui/dates';
import { ErrorBanner } from '@/ui/error-banner';
import { runtimeAckText, saveRuntimeAck } from '@/ui/runtime-ack/runtime-ack';
import { useRuntimeAck } from '@/ui/runtime-ack/use-runtime-ack';
import { SectionError } from '@/ui/section-states';
import { SettingsCard, SettingsGroupHead, SettingsLine, SettingsNote } from '@/ui/settings-rows';
import { SectionSkeleton } from '@/ui/skeletons';
import { useAttempt } from '@/ui/use-attempt';
import { toastFailure } from '@/ui/use-request';

/**
 * Describes the state in one line: a hint while nothing is acknowledged, otherwise the date, with
 * the person if known.
 */
function statusText({ acknowledged, acknowledged_at, acknowledged_by }: RuntimeAck): string {
  if (!acknowledged) return translate('rack.offHint');
  const date = formatNumericDate(acknowledged_at);
  // An empty name also falls through to the address. With neither of them, the text gives only the
  // date.
  const name = acknowledged_by?.name || acknowledged_by?.email;
  return name ? translate('rack.onBy', { name, date }) : translate('rack.onAt', { date });
}

/** Shows whether an organisation allows its agents to use a member's own AI subscription, and lets admins change it. */
export function RuntimeAckSection({ orgId }: { orgId: string }) {
  const { ack, status, error, reload, update } = useRuntimeAck(orgId);
  const confirming = useAttempt();
  const [asking, setAsking] = useState(false);
  // This return has to stay below the hooks, because React needs the same hooks in the same order
  // on each render.
  if (status === 'missing' || status === 'idle') return null;

  // The version comes from the same record as the text on screen, so the confirmation refers to
  // what the viewer could read. If saving fails, `update` and the toast are skipped, and the error
  // appears through confirming.error.
  const confirm = (version: unknown) =>
    confirming.attempt(async () => {
      update(await saveRuntimeAck(orgId, version, reload));
      showToast({ tone: 'ok', title: translate('rack.confirmed') });
    });
  const revoke = async () => {
    try {
      update(await getApi()!.revokeRuntimeAck(orgId));
      // The dialog closes only after the service has revoked the acknowledgement. After a failure
      // it stays open, so the person can try again.
      setAsking(false);
      showToast({ tone: 'ok', title: translate('rack.revoked') });
    } catch (failure) {
      toastFailure('rack.revokeFailed', failure);
    }
  };
  // Chooses what stands at the end of the status line. Viewers who may not acknowledge get
  // nothing, an acknowledged state gets the button that opens the revoke dialog, and otherwise the
  // consent button appears with the text it is about.
  const action = (ack: RuntimeAck) => {
    const { can_acknowledge, acknowledged, version } = ack;
    if (!can_acknowledge) return undefined;
    return acknowledged ? (
      <Button size="sm" variant="ghost" onClick={() => setAsking(true)}>
        {translate('rack.revoke')}
      </Button>
    ) : (
      <ConsentButton
        about={runtimeAckText(ack)}
        size="sm"
        variant="primary"
        icon="check"
        loading={confirming.busy}
        onClick={() => confirm(version)}
      >
        {translate('rack.confirm')}
      </ConsentButton>
    );
  };

  // What a failed load shows depends on whether a record is there. Without one, an error with a
  // retry takes the place of the card. With one, the card stays and a banner above it offers the
  // retry, so a failed reload doesn't hide the known state.
  return (
    <>
      <SettingsGroupHead sub={translate('s1.rack.sub')}>{translate('rack.title')}</SettingsGroupHead>
      {status === 'loading' && !ack && <SectionSkeleton />}
      {status === 'error' && !ack && (
        <SectionError error={error} title={translate('rack.sectionFailed')} onRetry={() => void reload()} />
      )}
      {status === 'error' && ack && <ErrorBanner onRetry={() => void reload()}>{error}</ErrorBanner>}
      {ack && (
        <SettingsCard>
          <SettingsLine
            lead="bolt"
            title={translate(ack.acknowledged ? 'rack.on' : 'rack.off')}
            sub={statusText(ack)}
            end={action(ack)}
          />
          {runtimeAckText(ack) && (
            <SettingsLine
              lead="fileText"
              title={translate(ack.can_acknowledge ? 'rack.textAdmin' : 'rack.textMember')}
              sub={runtimeAckText(ack)}
            />
          )}
        </SettingsCard>
      )}
      {ack && !ack.acknowledged && !ack.can_acknowledge && (
        <SettingsNote>{translate('rack.memberHint')}</SettingsNote>
      )}
      <ErrorBanner>{confirming.error}</ErrorBanner>
      {asking && (
        <ConfirmDialog
          title={translate('rack.revokeTitle')}
          confirm={translate('rack.revoke')}
          onClose={() => setAsking(false)}
          onConfirm={revoke}
        >
          {translate('rack.revokeText')}
        </ConfirmDialog>
      )}
    </>
  );
}
