import { isFocusFree } from 'bolm-ui/return-focus';
import { useEffect } from 'react';
import { isFieldInUse, lastEditedField } from '@/lib/writing';
import { contextKey } from '@/store/place/context';
import { preventAutoFocus } from '@/store/place/focus';
import { useStore } from '@/store/state';
import { focusCurrentView } from './focus-current-view';

/**
 * Returns whether the field was removed while the person was writing in it. The focus must not move to another field
 * then, which would receive the rest of the text.
 */
const isCutOff = (field: Element | null): boolean => isFieldInUse(field) && field?.isConnected === false;

/** Moves the focus back to the main area when the panel that had it closes. */
export function useReturnFromPanel(open: boolean): void {
  useEffect(() => {
    if (!open) return;
    return () => {
      if (!isFocusFree()) return;
      if (isCutOff(lastEditedField())) preventAutoFocus();
      else focusCurrentView();
    };
  }, [open]);
}

/** Moves the focus into a new panel if it has replaced the panel that had the focus. */
export function useFocusInPanel(panel: string | null): void {
  useEffect(() => {
    if (panel === null || !isFocusFree()) return;
    document.querySelector<HTMLElement>('.panel button:enabled')?.focus({ preventScroll: true });
  }, [panel]);
}

/**
 * Sets the focus after a change of view or organisation if the element that had it is gone. Channels take the focus
 * themselves, but the other main views don't.
 */
export function useFocusOnArrival(place: string | null): void {
  const context = useStore((state) => (state.loading ? null : contextKey(state.contextOrgId)));
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each place
  useEffect(() => {
    if (context !== null && isFocusFree()) focusCurrentView();
  }, [context, place]);
}
