/*
 * Holds the state of a module's settings dialog and turns each button into a guarded request.
 * `useModuleConnection` owns the record, the form and the browser sign-in; this hook adds the
 * phase, the editing flags, the confirmation and the privacy notice. An action that connects
 * passes through `connecting`, then the notice guard, then `during`, which shows the phase while
 * the request runs. Failures travel back up to `attempt`, which shows them and reloads the record.
 * New records go through `take`, so that open lists hear of them too.
 */
import type { NoticeContext } from 'bolm-ui/privacy/notice';
import { showToast } from 'bolm-ui/toast';
import { useEffect, useState } from 'react';
import type { ApiClient } from '@/lib/api/api-client';
import type { ModuleCheck, ModuleRecord } from '@/lib/records/modules';
import { translate } from '@/lib/texts/translate';
import { getApi, getBridge } from '@/store/state';
import { notifyModulesChanged } from '@/ui/window-events';
import { missingFieldsText, withCheckResult } from './connection';
import { privacyNoticeLabels } from './notice-labels';
import { useOrgModuleRights } from './org-module-rights';
import { moduleSettingsView, type Phase } from './settings-view';
import { useModuleConnection } from './use-module-connection';
import { type GuardedAction, usePrivacyNoticeGuard } from './use-privacy-notice';

export interface ModuleSettingsProps {
  name: string;
  /** Shown until the latest record is loaded. */
  initial?: ModuleRecord;
  /** `disconnect` opens the dialog with the question whether to disconnect the module. */
  intent?: 'disconnect';
  onClose: () => void;
  /** Called after every change to the connection or its activation. */
  onChanged?: (module: ModuleRecord) => void;
}

type Confirmation = 'disconnect' | 'deactivate';

/** Ends this computer's connection to 1Password, unless it belongs to another account by now. */
async function endLocalLink(deviceId: string | undefined): Promise<void> {
  // Without the desktop bridge there is no link, so nothing happens. Failures are swallowed,
  // because the module itself is already disconnected by then.
  const link = getBridge()?.onePassword;
  const state = await link?.get().catch(() => null);
  if (state && state.linkId === deviceId && !state.otherUser) await link?.disconnect().catch(() => {});
}

/** Returns the state and the actions of a module's settings dialog. */
export function useModuleSettings({ name, initial, intent, onChanged }: ModuleSettingsProps) {
  const place = useOrgModuleRights();
  const { orgId, orgName } = place;
  // Excludes `browser`, which is derived from the pending sign-in instead of being set.
  const [work, setWork] = useState<Exclude<Phase, 'browser'>>('idle');
  /** Whether a module's own setup, such as that of 1Password, contains unsaved entries. */
  const [typed, setTyped] = useState(false);
  const [editing, setEditing] = useState(false);
  const [ownToken, setOwnToken] = useState(false);
  const [confirmation, setConfirmation] = useState<Confirmation | null>(null);
  const notice = usePrivacyNoticeGuard();

  // `test` is defined further down. The arrow function reads it only after a sign-in, when it
  // exists.
  const connection = useModuleConnection({ name, initial, onChanged, onSignedIn: () => void test() });
  const { module, setModule, take, setError, form, values, attempt, signIn } = connection;
  const setCheck = (check: ModuleCheck | null) => setModule((now) => now && { ...now, check });

  // Asks whether to disconnect only once the dialog is open. A question that opens at the same time would be hidden
  // from assistive technology.
  const known = module !== null;
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs once, for the first record
  useEffect(() => {
    // The same condition as `own` in the view: a connection that comes from the organisation
    // cannot be disconnected here, so the question is not asked.
    if (intent && module?.connected && module.source === 'user') setConfirmation('disconnect');
  }, [known]);

  /** Runs `act`. Until it ends, the dialog shows `phase`, such as `saving`. */
  const during = async (phase: typeof work, act: (api: ApiClient) => Promise<void>) => {
    setWork(phase);
    try {
      await act(getApi()!);
    } finally {
      // Also runs when `act` fails, as otherwise the dialog would stay busy. The error itself goes
      // on to `attempt`.
      setWork('idle');
    }
  };

  const test = () =>
    attempt(() =>
      during('testing', async () => {
        const result = await connection.test();
        // A failed check is a normal result and not an exception, so it is merged into the record
        // here.
        setModule((now) => now && withCheckResult(now, result));
        notifyModulesChanged();
      }),
    );
  // The waiting sign-in takes precedence over `work`, which may still be `opening` for a moment
  // after the page has opened.
  const phase: Phase = signIn.waiting ? 'browser' : work;
  const view = module && moduleSettingsView({ module, phase, editing, ownToken }, place);

  // Needs a loaded record, since both `module` and `view` are taken as present.
  const guardConnect = (action: GuardedAction) =>
    notice.guard(
      module!,
      { ctx: view!.connectContext, mode: 'connect', org: orgId && orgName, existing: view!.own },
      action,
    );
  /** Runs an action that connects the module, unless an admin of the organisation has to accept its notice first. */
  const connecting = async (action: GuardedAction) => {
    if (view!.adminFirst) setError(privacyNoticeLabels().orgAdminHint(orgName));
    else await attempt(() => guardConnect(action));
  };

  const startSignIn = () =>
    connecting((hash) => {
      // These resets are part of the guarded action, so they do not happen if an organisation
      // admin has to accept the notice first.
      setEditing(false);
      setOwnToken(false);
      setCheck(null);
      return during('opening', () => signIn.start(module!, hash));
    });

  const takeSaved = (record: ModuleRecord, check: ModuleCheck | null) =>
    connection.takeSaved(withCheckResult(record, check));

  const save = async () => {
    // Without a visible form nothing is sent from it, as when a module with no sign-in is just
    // enabled.
    const fields = view!.showForm ? module!.fields : [];
    const missing = missingFieldsText(fields, values);
    // If an admin has to act first, filling in fields would not help, so `connecting` gets to show
    // that hint instead.
    if (missing && !view!.adminFirst) return setError(missing);
    await connecting((hash) =>
      during('saving', async () => {
        setCheck(null);
        // If this fails, the lines below are skipped, and the form stays open with what was typed.
        const saved = await connection.save(fields, hash);
        takeSaved(saved.module, saved.check);
        form.reset();
        setEditing(false);
        setOwnToken(false);
      }),
    );
  };

  // Takes the module's latest record, and returns its name for the toast.
  const reread = async (api: ApiClient) => {
    const record = await api.getBolmModule(name);
    take(record);
    return { name: record.display_name };
  };

  const activate = () =>
    attempt(() =>
      notice.guard(module!, { ctx: 'org', mode: 'activate', org: orgName }, (hash) =>
        during('activating', async (api) => {
          await api.activateOrgModule(orgId!, name, hash);
          showToast({ title: translate('modmgr.activatedToast', await reread(api)) });
        }),
      ),
    );

  const deactivate = async (api: ApiClient) => {
    await api.deactivateOrgModule(orgId!, name);
    showToast({ title: translate('modmgr.deactivatedToast', await reread(api)) });
  };

  const disconnect = async (api: ApiClient) => {
    const link = module?.local;
    const record = await api.disconnectModule(name);
    // Comes after the service has disconnected the module, so a failed request leaves the local
    // link intact.
    if (link?.way === 'desktop') await endLocalLink(link.device_id);
    take({ ...record, check: null });
    form.reset();
    showToast({ title: translate('modmgr.disconnectedToast', { name: record.display_name }) });
  };

  const confirmed = async () => {
    // Anything but `disconnect` deactivates, so this may only run while a confirmation is open.
    // `attempt` catches failures, so the question closes either way and the error appears in the
    // dialog.
    await attempt(() => (confirmation === 'disconnect' ? disconnect : deactivate)(getApi()!));
    setConfirmation(null);
  };

  const acceptNotice = (ctx: NoticeContext) =>
    notice.confirm(
      module!,
      ctx,
      (accepted) => {
        // Without an updated record the module is read again. If that fails too, the lists are at
        // least told to reload.
        if (accepted) take(accepted);
        else void reread(getApi()!).catch(notifyModulesChanged);
      },
      ctx === 'org' ? orgName : null,
    );

  // `edited` ignores the form while a request runs: two changed fields count when `work` is
  // `idle`, but not during `saving`. Entries in a module's own setup count throughout.
  return {
    edited: typed || (work === 'idle' && view?.showForm === true && form.count > 0),
    setTyped,
    place,
    module,
    view,
    phase,
    loadError: connection.loadError,
    error: connection.error,
    values,
    editing,
    ownToken,
    confirmation,
    noticeDialog: notice.dialog,
    load: connection.load,
    test,
    save,
    activate,
    startSignIn,
    checkSignIn: signIn.check,
    reopenSignIn: signIn.reopen,
    acceptNotice,
    viewNotice: () => notice.view(module!),
    guardConnect,
    takeSaved,
    ask: setConfirmation,
    confirmed,
    setValue: form.set,
    edit: () => {
      // The last test result concerns the saved credentials, which are about to change.
      setCheck(null);
      setEditing(true);
    },
    cancelEditing: () => {
      setEditing(false);
      form.reset();
      setError('');
    },
    chooseOwnToken: (on: boolean) => {
      setOwnToken(on);
      // Going back keeps the check result, while an error text is cleared in both directions.
      if (on) setCheck(null);
      setError('');
    },
  };
}

export type ModuleSettings = ReturnType<typeof useModuleSettings>;
