import { useCallback, useEffect, useRef, useState } from 'react';
import { type ApiError, toApiError } from '@/lib/api/api-error';
import type { ModuleRecord } from '@/lib/records/modules';
import { getApi } from '@/store/state';
import { onModulesChanged } from '@/ui/window-events';

/** One module's record, as new as the service tells; a later load that fails changes nothing. */
export function useModuleRecord(name: string) {
  const [module, setModule] = useState<ModuleRecord | null>(null);
  const [loadError, setLoadError] = useState<ApiError | null>(null);
  const newest = useRef(0);

  const load = useCallback(async () => {
    newest.current += 1;
    const mine = newest.current;
    setLoadError(null);
    try {
      const record = await getApi()!.getBolmModule(name);
      if (mine === newest.current) setModule(record);
    } catch (failure) {
      if (mine === newest.current) setLoadError(toApiError(failure));
    }
  }, [name]);

  useEffect(() => {
    void load();
    const stop = onModulesChanged(() => void load());
    return () => {
      stop();
      newest.current += 1;
    };
  }, [load]);

  return { module, loadError, load, setModule };
}
