import { useEffect } from 'react';
import { getApi } from '@/store/state';
import { useLatestLoad } from '@/ui/use-latest-load';
import { onModulesChanged } from '@/ui/window-events';

/** Loads a module's record, and reloads it when modules change. If a reload fails, the record stays as it was. */
export function useModuleRecord(name: string) {
  const {
    data: module,
    setData: setModule,
    failure: loadError,
    load,
  } = useLatestLoad(name, () => getApi()!.getBolmModule(name));
  useEffect(() => onModulesChanged(() => void load()), [load]);

  return { module, loadError, load, setModule };
}
