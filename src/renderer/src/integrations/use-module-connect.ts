import { noticeDecision } from 'bolm-ui/privacy/notice';
import { showToast } from 'bolm-ui/toast';
import { useState } from 'react';
import type { ModuleCheck, ModuleRecord } from '@/lib/records/modules';
import { translate } from '@/lib/texts/translate';
import { checkFailureText, initialFieldValues, missingFieldsText, valuesToSend } from '@/modules/connection';
import { useOrgModuleRights } from '@/modules/org-module-rights';
import { useBrowserSignIn } from '@/modules/use-browser-sign-in';
import { getApi } from '@/store/state';
import { errorText } from '@/ui/errors';
import { usePatchForm } from '@/ui/save/patch-form';
import { useDialogError } from '@/ui/use-dialog-error';
import { useLoad } from '@/ui/use-load';
import { useOwnClose } from '@/ui/use-own-close';
import { notifyModulesChanged } from '@/ui/window-events';

export interface ModuleConnectProps {
  module: ModuleRecord;
  onClose: () => void;
  onChanged?: (module: ModuleRecord) => void;
}

/** State and actions of the short way to connect a module. */
export function useModuleConnect({ module: given, onClose, onChanged }: ModuleConnectProps) {
  const close = useOwnClose(onClose);
  const { orgId, orgName, canManage } = useOrgModuleRights();
  const [module, setModule] = useState(given);
  /** Of the test that this connection has brought; an older one is what the person is here to mend. */
  const [check, setCheck] = useState<ModuleCheck | null>(null);
  const [busy, setBusy] = useState(false);
  const [error, setError, tellIfClosed] = useDialogError(module.display_name);
  const form = usePatchForm(initialFieldValues(module.fields));
  const values = form.value!;
  const name = module.module_name;

  // For what the list didn't know yet.
  const { load, overtake } = useLoad(name, async (isLatest) => {
    const record = await getApi()
      ?.getBolmModule(name)
      .catch(() => null);
    if (record && isLatest()) setModule(record);
  });
  const take = (next: ModuleRecord) => {
    overtake();
    setModule(next);
    onChanged?.(next);
    notifyModulesChanged();
  };

  const finish = (record: ModuleRecord) => {
    showToast({ title: translate('modmgr.connectedToast', { name: record.display_name }) });
  };

  const signIn = useBrowserSignIn(name, {
    onConnected: async (record) => {
      take(record);
      finish(record);
      setBusy(true);
      const result = await getApi()
        ?.testModule(name)
        .catch(() => null);
      notifyModulesChanged();
      setBusy(false);
      tellIfClosed(checkFailureText(result));
      if (result && !result.ok) setCheck(result);
      else close();
    },
    onFailed: setError,
  });

  const notActivated = module.status === 'not_activated';
  const decision = noticeDecision(module, notActivated ? 'org' : 'user');
  const own = module.connected && module.source === 'user';
  const noticeMissing = decision === 'missing' && !own;
  const orgLocked = !notActivated && orgId !== null && !canManage && module.org_active === false;
  /** Set: the step itself accepts this version of the notice. */
  const hash = decision === 'ask' ? (module.privacy_notice?.hash ?? undefined) : undefined;

  const attempt = async (work: () => Promise<void>) => {
    setError('');
    setBusy(true);
    try {
      await work();
    } catch (failure) {
      setError(errorText(failure));
      // A newer notice may be due, or only the answer was lost.
      void load();
      notifyModulesChanged();
    } finally {
      setBusy(false);
    }
  };

  const save = async () => {
    if (busy || noticeMissing || orgLocked) return;
    const { fields } = module;
    const missing = missingFieldsText(fields, values);
    if (missing) return setError(missing);
    await attempt(async () => {
      setCheck(null);
      const saved = await getApi()!.saveModuleConfig(name, valuesToSend(fields, values), hash);
      const works = saved.check?.ok ?? saved.module.connected;
      const record = { ...saved.module, check: saved.check, status: works ? 'connected' : 'error' };
      setCheck(saved.check);
      take(record);
      form.reset();
      tellIfClosed(checkFailureText(saved.check));
      if (!works) return;
      finish(record);
      close();
    });
  };

  return {
    module,
    /** Something was written that isn't saved. */
    edited: !busy && !signIn.waiting && form.count > 0,
    check,
    orgName,
    canManage,
    error,
    values,
    notActivated,
    noticeMissing,
    orgLocked,
    hash,
    waiting: signIn.waiting,
    busy,
    blocked: noticeMissing || orgLocked || busy,
    startSignIn: () => attempt(() => signIn.start(module, hash)),
    checkSignIn: signIn.check,
    reopenSignIn: signIn.reopen,
    save,
    setValue: form.set,
  };
}

export type ModuleConnect = ReturnType<typeof useModuleConnect>;
