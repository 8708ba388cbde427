import { useCallback } from 'react';
import { useStore } from '@/store/state';

/** Returns a function that looks up a module's display name, or returns its capitalised id if the name is unknown. */
export function useModuleName(): (id: string) => string {
  const names = useStore((state) => state.moduleNames);
  return useCallback((id) => names[id] || id.charAt(0).toUpperCase() + id.slice(1), [names]);
}
