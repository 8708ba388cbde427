/*
 * Holds up an action that needs an external runtime until the organisation has confirmed those
 * runtimes. `useRuntimeAck` loads a record that carries the text, its version and whether this
 * person may confirm it. Someone who may confirm gets a consent button, while others are told whom
 * to ask and can only close the dialog. Confirming sends the version through `saveRuntimeAck` and
 * then hands control back with `onAcknowledged`; a failed attempt leaves the dialog open with its
 * error.
 */
import { Button } from 'bolm-ui/button';
import { ConsentButton } from 'bolm-ui/consent-button';
import { Dialog } from 'bolm-ui/dialog';
import { runtimeName } from 'bolm-ui/runtime-names';
import { Skeleton } from 'bolm-ui/skeleton';
import { showToast } from 'bolm-ui/toast';
import { useState } from 'react';
import type { OrgRole } from '@/lib/records/people';
import { translate } from '@/lib/texts/translate';
import { ErrorBanner } from '@/ui/error-banner';
import { ROLE_RANK, roleLabel } from '@/ui/org-role';
import { translateRich } from '@/ui/translate-rich';
import { isExternalRuntime, runtimeAckText, saveRuntimeAck } from './runtime-ack';
import { RuntimeAckText } from './runtime-ack-text';
import { useRuntimeAck } from './use-runtime-ack';
import './runtime-ack.css';

interface RuntimeAckDialogProps {
  orgId: string;
  orgName: string | null | undefined;
  /**
   * Decides who may confirm until the record is loaded, and names the person's role in the admin
   * text.
   */
  role: OrgRole | null;
  /** The runtime that the refused request needed. */
  runtime: string;
  /** The action that continues after the confirmation. */
  mode?: 'create' | 'save';
  onClose: () => void;
  onAcknowledged: () => void;
}

/**
 * A missing `mode` has no entry here, so the button then reads `rack.confirmOnly`.
 */
const CONFIRM = { create: 'rack.confirmCreate', save: 'rack.confirmSave' } as const;

/** Shown if an agent needs an external runtime but the organisation hasn't confirmed those. Admins can do that here. */
export function RuntimeAckDialog(props: RuntimeAckDialogProps) {
  const { orgId, orgName, role, mode, onClose, onAcknowledged } = props;
  const { ack, status, error, reload } = useRuntimeAck(orgId);
  const [busy, setBusy] = useState(false);
  const [failure, setFailure] = useState<unknown>(null);
  // A value that isn't an external runtime is shown under the name of `claude_code`, so the title
  // still names a runtime that needs confirmation.
  const runtime = runtimeName(isExternalRuntime(props.runtime) ? props.runtime : 'claude_code');
  // Once loaded, the record's `can_acknowledge` overrides the role. Before that, or after a failed
  // first load, the rank decides and a null role means no.
  const mayConfirm = ack ? ack.can_acknowledge : role !== null && ROLE_RANK[role] >= ROLE_RANK.admin;

  const confirm = async () => {
    if (!ack || busy) return;
    // The record may already be confirmed when it loads, for example by another admin. The action
    // then continues without a second request or toast.
    if (ack.acknowledged) return onAcknowledged();
    setBusy(true);
    setFailure(null);
    try {
      // If the text has changed, this reloads it before throwing, so the new text and the error
      // appear together and the next click sends the new version.
      await saveRuntimeAck(orgId, ack.version, reload);
      showToast({ title: translate('rack.confirmed') });
      onAcknowledged();
    } catch (reason) {
      setFailure(reason);
    } finally {
      setBusy(false);
    }
  };

  return (
    <Dialog
      title={
        orgName
          ? translate('rack.blockedTitle', { runtime, org: orgName })
          : translate('rack.blockedTitleNoOrg', { runtime })
      }
      description={translate('rack.blockedLead', { runtime })}
      onClose={() => busy || onClose()}
      footer={
        mayConfirm ? (
          <>
            <Button variant="ghost" disabled={busy} onClick={onClose}>
              {translate('cancel')}
            </Button>
            <ConsentButton
              about={ack ? runtimeAckText(ack) : undefined}
              variant="primary"
              icon="check"
              loading={busy}
              disabled={!ack}
              onClick={() => void confirm()}
            >
              {translate(mode ? CONFIRM[mode] : 'rack.confirmOnly')}
            </ConsentButton>
          </>
        ) : (
          <Button variant="primary" onClick={onClose}>
            {translate('rack.understood')}
          </Button>
        )
      }
    >
      <div className="rack-dialog">
        <p>
          {mayConfirm
            ? translateRich('rack.blockedAdmin', { role: roleLabel(role) })
            : translateRich('rack.blockedMember')}
        </p>
        {status === 'loading' && <Skeleton h={88} r={12} />}
        {status === 'error' && (
          <ErrorBanner
            lead={translate('rack.loadFailed')}
            action={
              <Button variant="ghost" size="sm" onClick={() => void reload()}>
                {translate('retry')}
              </Button>
            }
          >
            {error}
          </ErrorBanner>
        )}
        {ack && <RuntimeAckText ack={ack} admin={mayConfirm} />}
        <ErrorBanner>{failure}</ErrorBanner>
      </div>
    </Dialog>
  );
}
