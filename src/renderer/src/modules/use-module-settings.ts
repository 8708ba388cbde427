import type { NoticeContext } from 'bolm-ui/privacy/notice';
import { showToast } from 'bolm-ui/toast';
import { useEffect, useState } from 'react';
import type { ApiClient } from '@/lib/api/api-client';
import { type ApiError, toApiError } from '@/lib/api/api-error';
import type { ModuleCheck, ModuleRecord } from '@/lib/records/modules';
import { translate } from '@/lib/texts/translate';
import { getApi, getBridge } from '@/store/state';
import { errorText } from '@/ui/errors';
import { usePatchForm } from '@/ui/save/patch-form';
import { useDialogError } from '@/ui/use-dialog-error';
import { useLoad } from '@/ui/use-load';
import { notifyModulesChanged } from '@/ui/window-events';
import {
  checkFailureText,
  initialFieldValues,
  missingFieldsText,
  valuesToSend,
  withCheckResult,
} from './connection';
import { privacyNoticeLabels } from './notice-labels';
import { useOrgModuleRights } from './org-module-rights';
import { moduleSettingsView, type Phase } from './settings-view';
import { useBrowserSignIn } from './use-browser-sign-in';
import { type GuardedAction, usePrivacyNoticeGuard } from './use-privacy-notice';

export interface ModuleSettingsProps {
  name: string;
  /** Shown at once, until the newest record is there. */
  initial?: ModuleRecord;
  /** `disconnect` asks about that first. */
  intent?: 'disconnect';
  onClose: () => void;
  /** Told of every change of the connection or its activation. */
  onChanged?: (module: ModuleRecord) => void;
}

type Confirmation = 'disconnect' | 'deactivate';

/** The link on this computer ends with the connection that it served, unless it serves somebody else by now. */
async function endLocalLink(deviceId: string | undefined): Promise<void> {
  const link = getBridge()?.onePassword;
  const state = await link?.get().catch(() => null);
  if (state && state.linkId === deviceId && !state.otherUser) await link?.disconnect().catch(() => {});
}

/** State and actions of a module's settings. */
export function useModuleSettings({ name, initial, intent, onChanged }: ModuleSettingsProps) {
  const place = useOrgModuleRights();
  const { orgId, orgName } = place;
  const [module, setModule] = useState(initial ?? null);
  const [loadError, setLoadError] = useState<ApiError | null>(null);
  const [work, setWork] = useState<Exclude<Phase, 'browser'>>('idle');
  const [error, setError, tellIfClosed] = useDialogError(module?.display_name ?? name);
  const form = usePatchForm(initialFieldValues(module?.fields ?? []));
  const values = form.value!;
  /** Typed in a setup of its own kind, and not saved. */
  const [typed, setTyped] = useState(false);
  const [editing, setEditing] = useState(false);
  const [ownToken, setOwnToken] = useState(false);
  const [confirmation, setConfirmation] = useState<Confirmation | null>(null);
  const [confirming, setConfirming] = useState(false);
  const notice = usePrivacyNoticeGuard();

  const show = (next: ModuleRecord) => {
    // A record that was read before is out of date.
    overtake();
    setModule(next);
  };
  const take = (next: ModuleRecord) => {
    show(next);
    onChanged?.(next);
    notifyModulesChanged();
  };
  const setCheck = (check: ModuleCheck | null) => setModule((now) => now && { ...now, check });

  const askFirst = (record: ModuleRecord) => {
    if (intent && record.connected && record.source === 'user') setConfirmation('disconnect');
  };

  // Not before the dialog stands: of two that open together the upper one would be hidden from assistive technology.
  // biome-ignore lint/correctness/useExhaustiveDependencies: once; the opener's record may be a new one each time
  useEffect(() => {
    if (initial) askFirst(initial);
  }, []);
  const { load, overtake } = useLoad(null, async (isLatest) => {
    setLoadError(null);
    try {
      const answer = await getApi()!.getBolmModule(name);
      if (!isLatest()) return;
      setModule((now) => ({ ...answer, check: answer.check ?? now?.check }));
      if (!module) askFirst(answer);
    } catch (failure) {
      setLoadError(toApiError(failure));
    }
  });

  /** Does the work of one phase; a failure is told in the dialog. */
  const during = async (phase: typeof work, act: (api: ApiClient) => Promise<void>) => {
    setWork(phase);
    try {
      await act(getApi()!);
    } finally {
      setWork('idle');
    }
  };
  const telling = async (act: () => Promise<unknown>) => {
    setError('');
    try {
      await act();
    } catch (failure) {
      setError(errorText(failure));
      // Only the answer may have been lost.
      void load();
      notifyModulesChanged();
    }
  };

  const announce = (record: ModuleRecord) =>
    showToast({ title: translate('modmgr.connectedToast', { name: record.display_name }) });

  const test = () =>
    telling(() =>
      during('testing', async (api) => {
        const result = await api.testModule(name);
        setModule((now) => now && withCheckResult(now, result));
        tellIfClosed(checkFailureText(result));
        notifyModulesChanged();
      }),
    );

  const signIn = useBrowserSignIn(name, {
    onConnected: (record) => {
      take(record);
      announce(record);
      void test();
    },
    onFailed: setError,
  });

  const phase: Phase = signIn.waiting ? 'browser' : work;
  const view = module && moduleSettingsView({ module, phase, editing, ownToken }, place);

  const guardConnect = (action: GuardedAction) =>
    notice.guard(
      module!,
      { ctx: view!.connectContext, mode: 'connect', org: orgId && orgName, existing: view!.own },
      action,
    );
  /** In an organisation its admins may have to go first. */
  const connecting = async (action: GuardedAction) => {
    if (view!.adminFirst) setError(privacyNoticeLabels().orgAdminHint(orgName));
    else await telling(() => guardConnect(action));
  };

  const startSignIn = () =>
    connecting((hash) => {
      setEditing(false);
      setOwnToken(false);
      setCheck(null);
      return during('opening', () => signIn.start(module!, hash));
    });

  const takeSaved = (record: ModuleRecord, check: ModuleCheck | null) => {
    take(withCheckResult(record, check));
    if (check?.ok) announce(record);
    else tellIfClosed(checkFailureText(check));
  };

  const save = async () => {
    const { fields } = module!;
    const missing = missingFieldsText(view!.showForm ? fields : [], values);
    if (missing && !view!.adminFirst) return setError(missing);
    await connecting((hash) =>
      during('saving', async (api) => {
        setCheck(null);
        const sent = view!.showForm ? valuesToSend(fields, values) : {};
        const saved = await api.saveModuleConfig(name, sent, hash);
        takeSaved(saved.module, saved.check);
        form.reset();
        setEditing(false);
        setOwnToken(false);
      }),
    );
  };

  const reread = async (api: ApiClient) => {
    const record = await api.getBolmModule(name);
    take(record);
    return { name: record.display_name };
  };

  const activate = () =>
    telling(() =>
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
    if (link?.way === 'desktop') await endLocalLink(link.device_id);
    take({ ...record, check: null });
    form.reset();
    showToast({ title: translate('modmgr.disconnectedToast', { name: record.display_name }) });
  };

  const confirmed = async () => {
    setConfirming(true);
    await telling(() => (confirmation === 'disconnect' ? disconnect : deactivate)(getApi()!));
    setConfirming(false);
    setConfirmation(null);
  };

  const acceptNotice = (ctx: NoticeContext) =>
    notice.confirm(
      module!,
      ctx,
      (accepted) => {
        if (accepted) take(accepted);
        else void reread(getApi()!).catch(notifyModulesChanged);
      },
      ctx === 'org' ? orgName : null,
    );

  return {
    edited: typed || (work === 'idle' && view?.showForm === true && form.count > 0),
    setTyped,
    place,
    module,
    view,
    phase,
    loadError,
    error,
    values,
    editing,
    ownToken,
    confirmation,
    confirming,
    noticeDialog: notice.dialog,
    load,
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
      if (on) setCheck(null);
      setError('');
    },
  };
}

export type ModuleSettings = ReturnType<typeof useModuleSettings>;
