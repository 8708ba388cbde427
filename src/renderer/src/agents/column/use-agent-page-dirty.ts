import { isDialogOpen } from 'bolm-ui/open-layer';
import { useEffect, useEffectEvent } from 'react';
import { useCol } from './column-context';

/** For a page that saves on request: leaving it asks about its edits, and Cmd or Ctrl+Enter saves them. */
export function useAgentPageDirty(dirty: boolean, save: () => void): void {
  const { setDirty } = useCol();
  useEffect(() => {
    setDirty(dirty);
    return () => setDirty(false);
  }, [dirty, setDirty]);

  const hear = useEffectEvent((event: KeyboardEvent) => {
    if (event.key !== 'Enter' || !(event.metaKey || event.ctrlKey) || isDialogOpen()) return;
    event.preventDefault();
    save();
  });
  useEffect(() => {
    if (!dirty) return;
    window.addEventListener('keydown', hear);
    return () => window.removeEventListener('keydown', hear);
  }, [dirty]);
}
