/*
 * Guides a person through deleting their account. A check is loaded first, and its answer either
 * leads to a list of organisations that block the deletion or allows the confirmation, which asks
 * for the account's address. The deletion runs while the session is held, and a request without a
 * clear answer is followed by a second one to find out whether the account still exists. Success
 * leaves the account's page, while failure returns to the dialog with an error.
 */
import { showToast } from 'bolm-ui/toast';
import { useState } from 'react';
import { toApiError } from '@/lib/api/api-error';
import type { DeletionCheck } from '@/lib/records/account';
import { translate } from '@/lib/texts/translate';
import { switchContext } from '@/store/session/orgs';
import { holdSession } from '@/store/session/session-end';
import { leaveDeletedAccount } from '@/store/session/settings';
import { getApi, getState, useStore } from '@/store/state';
import { ConfirmDialog } from '@/ui/confirm-dialog';
import { SettingsQuestion } from '@/ui/settings-controls';
import { useLoad } from '@/ui/use-load';
import { openSettings } from '@/ui/window-events';

/** Loads what prevents the deletion of the account, and what would be deleted with it. */
function useDeletionCheck() {
  const [check, setCheck] = useState<DeletionCheck | null>(null);
  const [failed, setFailed] = useState(false);
  const { load: run } = useLoad(null, async (isLatest) => {
    setFailed(false);
    try {
      const answer = await getApi()!.deletionCheck();
      // A run that has been overtaken by a newer one must not overwrite its result, so both
      // outcomes ask isLatest first.
      if (isLatest()) setCheck(answer);
    } catch {
      if (isLatest()) setFailed(true);
    }
  });
  return { check, failed, run };
}

function BlockedDialog({ blockers, onClose }: { blockers: DeletionCheck['blockers']; onClose: () => void }) {
  return (
    <SettingsQuestion
      title={translate('s1.acc.blockedTitle')}
      onClose={onClose}
      confirm={translate('s1.acc.blockedMembers')}
      onConfirm={() => {
        openSettings('members');
        // Stays in the current organisation if it is one of the blockers, and otherwise switches
        // to the first blocker. With an empty list the current context is kept.
        const here = getState().contextOrgId;
        // An organisation's members are shown only in its own context.
        if (!blockers.some(({ org_id }) => org_id === here)) void switchContext(blockers[0]?.org_id ?? here);
      }}
    >
      <p>{translate('delete.blocked')}</p>
      <ul className="d1s-list">
        {blockers.map(({ org_id, org_name: name, member_count: n }) => (
          <li key={org_id}>
            {n ? translate('delete.blockedOrg', { name, n }) : translate('delete.blockedOrg1', { name })}
          </li>
        ))}
      </ul>
    </SettingsQuestion>
  );
}

/** Returns whether a deletion without a response has succeeded. The service then no longer accepts the session. */
async function isAccountGone(): Promise<boolean> {
  // A profile that loads gives null, which means the account still exists. A failure is kept as a
  // value instead of being thrown, so that the next line can tell its kind.
  const failure = await getApi()!
    .getProfile()
    .then(() => null, toApiError);
  // Only an authentication failure counts as gone. A lost connection gives false, so it is never
  // mistaken for a successful deletion.
  return failure?.isAuth === true;
}

const ERRORS = {
  sole_owner: 'delete.err.sole_owner',
  confirm_mismatch: 'delete.err.confirm_mismatch',
} as const;

interface DeleteAccountDialogProps {
  onClose: () => void;
  onExport: () => void;
}

export function DeleteAccountDialog({ onClose, onExport }: DeleteAccountDialogProps) {
  const ownEmail = useStore((state) => state.profile?.user.email) ?? '';
  const { check, failed, run } = useDeletionCheck();
  const [busy, setBusy] = useState(false);
  const [error, setError] = useState('');
  // The same address is shown for typing and sent with the deletion. The one from the check comes
  // first, because the stored profile may be missing.
  const email = check?.email || ownEmail;

  const remove = async () => {
    if (!check || busy) return;
    setBusy(true);
    setError('');
    // The service may end the session before it responds. Holding it lets the page still remove the person's data.
    const release = holdSession();
    // Releasing in finally covers failure as well as success. The hold therefore lasts through the
    // follow-up request and the departure from the account.
    await removeHeld().finally(release);
  };
  const removeHeld = async () => {
    try {
      await getApi()!.deleteAccount(email);
    } catch (reason) {
      const { code = '', refused } = toApiError(reason);
      // There are three outcomes: a refusal is an error at once, an unclear failure with a live
      // account is unconfirmed, and an unclear failure with the account gone continues below as a
      // success.
      if (refused || !(await isAccountGone())) {
        const other = refused ? 'delete.err.other' : 'delete.err.unconfirmed';
        // The blockers have changed since the check, so it is loaded again. If the new answer
        // lists any, the blocked dialog replaces this one.
        if (code === 'sole_owner') void run();
        // Object.hasOwn keeps a code such as "toString" from finding an inherited property instead
        // of a text.
        setError(translate(Object.hasOwn(ERRORS, code) ? ERRORS[code as keyof typeof ERRORS] : other));
        // Only a failure clears busy. After a success the dialog stays locked until the page is
        // left.
        setBusy(false);
        return;
      }
    }
    showToast({ tone: 'ok', title: translate('delete.done') });
    // The dialog stays open until the page has returned to the sign-in.
    await leaveDeletedAccount();
  };

  if (check && (!check.can_delete || check.blockers.length > 0)) {
    return <BlockedDialog blockers={check.blockers} onClose={onClose} />;
  }
  // Undefined before the check and empty without such organisations; both leave out the paragraph.
  const solo = check?.orgs_deleted_with_account.map((org) => org.org_name).join(', ');
  return (
    <ConfirmDialog
      mark="user"
      title={translate('s1.acc.deleteTitle')}
      confirm={translate('s1.acc.deleteConfirm')}
      typeName={email}
      alt={busy ? undefined : translate('s1.acc.deleteExport')}
      onAlt={onExport}
      busy={busy}
      error={
        error ||
        (failed && (
          <>
            {translate('delete.checkFailed')}{' '}
            <button type="button" className="d1s-link" onClick={() => void run()}>
              {translate('retry')}
            </button>
          </>
        ))
      }
      onClose={onClose}
      onConfirm={() => void remove()}
    >
      <p>{translate('s1.acc.deleteLead')}</p>
      {!check && !failed && <p className="delete-checking">{translate('s1.acc.deleteChecking')}</p>}
      {solo && <p>{translate('s1.acc.deleteSolo', { names: solo })}</p>}
    </ConfirmDialog>
  );
}
