import { isDialogOpen } from 'bolm-ui/open-layer';
import { useEffect, useEffectEvent } from 'react';
import { useHoldForEdits } from '@/store/session/session-end';
import { useCol } from './column-context';

/**
 * Makes the column ask about unsaved edits, or wait for a running save, before the person leaves the page. Cmd+Enter
 * or Ctrl+Enter saves.
 */
export function useAgentPageDirty(dirty: boolean, save: () => void, saving: boolean): void {
  const { setForm } = useCol();
  useEffect(() => setForm({ dirty, saving }), [dirty, saving, setForm]);
  useEffect(() => () => setForm(null), [setForm]);
  useHoldForEdits(dirty);

  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    // In a composer, these keys send the message.
    if (event.defaultPrevented || event.key !== 'Enter' || !(event.metaKey || event.ctrlKey)) return;
    if (isDialogOpen()) return;
    event.preventDefault();
    save();
  });
  useEffect(() => {
    if (!dirty) return;
    window.addEventListener('keydown', onKeyDown);
    return () => window.removeEventListener('keydown', onKeyDown);
  }, [dirty]);
}
