import { noticeDecision } from 'bolm-ui/privacy/notice';
import { useState } from 'react';
import type { ModuleCheck, ModuleRecord } from '@/lib/records/modules';
import { missingFieldsText } from '@/modules/connection';
import { useOrgModuleRights } from '@/modules/org-module-rights';
import { useModuleConnection } from '@/modules/use-module-connection';
import { privacyNoticeFromError } from '@/modules/use-privacy-notice';
import { useWhileMounted } from '@/ui/use-while-mounted';
import { notifyModulesChanged } from '@/ui/window-events';

export interface ModuleConnectProps {
  module: ModuleRecord;
  onClose: () => void;
  onChanged?: (module: ModuleRecord) => void;
}

/** Returns the state and the actions of the dialog that connects a module. */
export function useModuleConnect({ module: given, onClose, onChanged }: ModuleConnectProps) {
  const close = useWhileMounted(onClose);
  const { orgId, orgName, canManage } = useOrgModuleRights();
  /** The result of the connection test in this dialog. Null before the test, even if an older one has failed. */
  const [check, setCheck] = useState<ModuleCheck | null>(null);
  const [busy, setBusy] = useState(false);
  /** The version of the privacy notice that the service demanded when it refused to connect the module. */
  const [asked, setAsked] = useState<string>();
  const connection = useModuleConnection({
    name: given.module_name,
    initial: given,
    onChanged,
    onSignedIn: async () => {
      setBusy(true);
      const result = await connection.test().catch(() => null);
      notifyModulesChanged();
      setBusy(false);
      if (result && !result.ok) setCheck(result);
      else close();
    },
  });
  const { form, values, signIn } = connection;
  const module = connection.module!;

  const notActivated = module.status === 'not_activated';
  const decision = noticeDecision(module, notActivated ? 'org' : 'user');
  const own = module.connected && module.source === 'user';
  const noticeMissing = decision === 'missing' && !own;
  const orgLocked = !notActivated && orgId !== null && !canManage && module.org_active === false;
  /** The version of the privacy notice that the person accepts by connecting, if there is one to accept. */
  const hash = asked ?? (decision === 'ask' ? (module.privacy_notice?.hash ?? undefined) : undefined);

  const attempt = async (work: () => Promise<void>) => {
    setBusy(true);
    await connection.attempt(() =>
      work().catch((failure) => {
        const notice = privacyNoticeFromError(failure, module);
        if (notice) setAsked(notice.hash);
        throw failure;
      }),
    );
    setBusy(false);
  };

  const save = async () => {
    if (busy || noticeMissing || orgLocked) return;
    const missing = missingFieldsText(module.fields, values);
    if (missing) return connection.setError(missing);
    await attempt(async () => {
      setCheck(null);
      const saved = await connection.save(module.fields, hash);
      const works = saved.check?.ok ?? saved.module.connected;
      setCheck(saved.check);
      connection.takeSaved(
        { ...saved.module, check: saved.check, status: works ? 'connected' : 'error' },
        works,
      );
      form.reset();
      if (works) close();
    });
  };

  return {
    module,
    /** Whether the form has unsaved changes. */
    edited: !busy && !signIn.waiting && form.count > 0,
    check,
    orgName,
    canManage,
    error: connection.error,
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
