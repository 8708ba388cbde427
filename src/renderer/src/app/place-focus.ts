import { isFocusFree } from 'bolm-ui/return-focus';
import { useEffect } from 'react';
import { isInWord, writtenField } from '@/lib/writing';
import { contextKey } from '@/store/context';
import { leaveCursor } from '@/store/late-places';
import { useStore } from '@/store/state';
import { focusWork } from './focus-work';

/** It went away under their hands: what they go on writing was meant for nobody else. */
const isCutOff = (field: Element | null): boolean => isInWord(field) && field?.isConnected === false;

/** Whoever closes a panel that they were in goes on with their work. */
export function useReturnFromPanel(open: boolean): void {
  useEffect(() => {
    if (!open) return;
    return () => {
      if (!isFocusFree()) return;
      if (isCutOff(writtenField())) leaveCursor();
      else focusWork();
    };
  }, [open]);
}

/** A panel that was opened out of another, or gone back to, has taken the place of what had the focus. */
export function useFocusInPanel(panel: string | null): void {
  useEffect(() => {
    if (panel === null || !isFocusFree()) return;
    document.querySelector<HTMLElement>('.panel button:enabled')?.focus({ preventScroll: true });
  }, [panel]);
}

/**
 * A channel takes the focus itself. In a work area nothing does, and what had it went with the place before: by
 * going back, say, or to another organisation.
 */
export function useFocusOnArrival(place: string | null): void {
  const context = useStore((state) => (state.loading ? null : contextKey(state.contextOrgId)));
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each place
  useEffect(() => {
    if (context !== null && isFocusFree()) focusWork();
  }, [context, place]);
}
