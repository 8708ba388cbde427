import { useEffect } from 'react';
import { getApi } from '@/store/state';
import { useLatestLoad } from '@/ui/use-latest-load';
import { onModulesChanged } from '@/ui/window-events';

/** One module's record, as new as the service tells; a later load that fails changes nothing. */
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
