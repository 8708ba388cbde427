import { useCallback } from 'react';
import { useStore } from '@/store/state';

/** What people call a module; the registry may not know it. */
export function useModuleName(): (id: string) => string {
  const names = useStore((state) => state.moduleNames);
  return useCallback((id) => names[id] || id.charAt(0).toUpperCase() + id.slice(1), [names]);
}
