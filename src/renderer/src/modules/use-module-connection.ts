import { showToast } from 'bolm-ui/toast';
import { useState } from 'react';
import { type ApiError, toApiError } from '@/lib/api/api-error';
import type { ModuleField, ModuleRecord } from '@/lib/records/modules';
import { translate } from '@/lib/texts/translate';
import { getApi } from '@/store/state';
import { conflictError } from '@/ui/save/conflict-error';
import { rebaseEdits, usePatchForm } from '@/ui/save/patch-form';
import { useDialogError } from '@/ui/use-dialog-error';
import { useLoad } from '@/ui/use-load';
import { notifyModulesChanged } from '@/ui/window-events';
import { checkFailureText, initialFieldValues, valuesToSend } from './connection';
import { useBrowserSignIn } from './use-browser-sign-in';

interface ModuleConnectionProps {
  name: string;
  /** Shown until the latest record is loaded. */
  initial?: ModuleRecord;
  /** Called after every change to the connection or its activation. */
  onChanged?: (module: ModuleRecord) => void;
  /** Called after the person has signed in at the provider. The connection then still has to be tested. */
  onSignedIn: () => void;
}

/** Returns what all dialogs that connect a module share: its latest record, the form, and the ways to connect. */
export function useModuleConnection({ name, initial, onChanged, onSignedIn }: ModuleConnectionProps) {
  const [module, setModule] = useState(initial ?? null);
  const [loadError, setLoadError] = useState<ApiError | null>(null);
  const [error, setError, tellIfClosed] = useDialogError(module?.display_name ?? name);
  const form = usePatchForm(initialFieldValues(module?.fields ?? []));

  const { load, overtake } = useLoad(name, async (isLatest) => {
    setLoadError(null);
    try {
      const answer = await getApi()!.getBolmModule(name);
      if (isLatest()) setModule((now) => ({ ...answer, check: answer.check ?? now?.check }));
    } catch (failure) {
      if (isLatest()) setLoadError(toApiError(failure));
    }
  });

  const take = (next: ModuleRecord) => {
    // Ignores the response to a running load, which is older than `next`.
    overtake();
    setModule(next);
    onChanged?.(next);
    notifyModulesChanged();
  };

  /** Runs `work`, and shows a failure in the dialog. */
  const attempt = async (work: () => Promise<unknown>) => {
    setError('');
    try {
      await work();
    } catch (failure) {
      setError(failure);
      // The service may require a newer privacy notice, or the change may have succeeded and its response got lost.
      void load();
      notifyModulesChanged();
    }
  };

  const announce = (record: ModuleRecord) =>
    showToast({ title: translate('modmgr.connectedToast', { name: record.display_name }) });

  const signIn = useBrowserSignIn(name, {
    onConnected: (record) => {
      take(record);
      announce(record);
      onSignedIn();
    },
    onFailed: setError,
  });

  return {
    module,
    setModule,
    loadError,
    load,
    take,
    error,
    setError,
    form,
    values: form.value!,
    attempt,
    signIn,
    save: async (fields: readonly ModuleField[], hash?: string) => {
      const api = getApi()!;
      const values = form.value!;
      // Keeps values that others have changed in the meantime. But if the person has typed a secret, saves all values
      // as shown, because the secret belongs to these values.
      const replacesAll = !module?.connected || fields.some(({ key, secret }) => secret && values[key]);
      const before = initialFieldValues(fields);
      const newest = replacesAll ? before : initialFieldValues((await api.getBolmModule(name)).fields);
      const replaced = replacesAll ? [] : form.conflictsWith(newest);
      if (replaced.length > 0) {
        throw conflictError(fields.filter(({ key }) => replaced.includes(key)).map(({ label }) => label));
      }
      return api.saveModuleConfig(name, valuesToSend(fields, rebaseEdits(before, values, newest)), hash);
    },
    /** Shows a record that was just saved, and reports the result of its test. */
    takeSaved: (record: ModuleRecord, works = record.check?.ok) => {
      take(record);
      if (works) announce(record);
      else tellIfClosed(checkFailureText(record.check));
    },
    test: async () => {
      const result = await getApi()!.testModule(name);
      tellIfClosed(checkFailureText(result));
      return result;
    },
  };
}
