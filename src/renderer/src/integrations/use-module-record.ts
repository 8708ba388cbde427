import { useEffect, useState } from 'react';
import { type ApiError, toApiError } from '@/lib/api/api-error';
import type { ModuleRecord } from '@/lib/records/modules';
import { getApi } from '@/store/state';
import { useLoad } from '@/ui/use-load';
import { onModulesChanged } from '@/ui/window-events';

/** One module's record, as new as the service tells; a later load that fails changes nothing. */
export function useModuleRecord(name: string) {
  const [module, setModule] = useState<ModuleRecord | null>(null);
  const [loadError, setLoadError] = useState<ApiError | null>(null);

  const { load } = useLoad(name, async (isLatest) => {
    setLoadError(null);
    try {
      const record = await getApi()!.getBolmModule(name);
      if (isLatest()) setModule(record);
    } catch (failure) {
      if (isLatest()) setLoadError(toApiError(failure));
    }
  });
  useEffect(() => onModulesChanged(() => void load()), [load]);

  return { module, loadError, load, setModule };
}
