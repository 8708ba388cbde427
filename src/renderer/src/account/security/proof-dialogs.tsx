/*
 * Provides the dialogs that ask for a code or password before two-factor sign-in is turned off or
 * new recovery codes are made. Both leave the input, the request and its errors to
 * useTwoFactorProof. They differ in what follows success: disabling closes the dialog, while
 * regenerating swaps the form for the new codes.
 */
import { Button } from 'bolm-ui/button';
import { useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { ConfirmDialog } from '@/ui/confirm-dialog';
import { ErrorHint } from '@/ui/error-banner';
import { SettingsDialog } from '@/ui/settings-controls';
import { RecoveryCodesDialog } from './recovery-codes-dialog';
import { ProofField, useTwoFactorProof } from './two-factor-proof';
import { useRecoveryCodesGuard } from './use-recovery-codes-guard';

export function TotpDisableDialog({ onClose }: { onClose: () => void }) {
  const proof = useTwoFactorProof('disable', onClose);
  return (
    <ConfirmDialog
      mark="shield"
      title={translate('s1.sec.disableTitle')}
      confirm={translate('s1.sec.disableConfirm')}
      alt={translate(proof.usePassword ? 's1.sec.withCode' : 's1.sec.withPassword')}
      onAlt={proof.toggle}
      busy={proof.busy}
      error={proof.error}
      onClose={onClose}
      onConfirm={proof.submit}
    >
      {translate('security.disableLead')}
      <ProofField {...proof} />
    </ConfirmDialog>
  );
}

export function RecoveryCodesRegenerateDialog({ onClose }: { onClose: () => void }) {
  // Null means that no codes have been made yet. An empty list counts as made, because [] is
  // truthy, so the codes dialog appears even then.
  const [codes, setCodes] = useState<string[] | null>(null);
  const proof = useTwoFactorProof('regen', (made) => setCodes(made ?? []));
  // Covers the request as well as the display, since leaving in between would lose codes that the
  // service has already made. It stands above the early return because React needs the same hooks
  // in each render.
  useRecoveryCodesGuard(proof.busy || codes !== null);
  if (codes) return <RecoveryCodesDialog codes={codes} onDone={onClose} />;
  return (
    <SettingsDialog
      title={translate('security.regenTitle')}
      onClose={() => proof.busy || onClose()}
      footer={
        <>
          <Button variant="ghost" disabled={proof.busy} onClick={onClose}>
            {translate('cancel')}
          </Button>
          <Button variant="primary" disabled={!proof.value} loading={proof.busy} onClick={proof.submit}>
            {translate('security.regen')}
          </Button>
        </>
      }
    >
      <p>{translate('security.regenLead')}</p>
      <ProofField {...proof} onEnter={proof.submit} />
      <button type="button" className="d1s-link" disabled={proof.busy} onClick={proof.toggle}>
        {translate(proof.usePassword ? 'security.useCode' : 'security.usePassword')}
      </button>
      <ErrorHint>{proof.error}</ErrorHint>
    </SettingsDialog>
  );
}
