import { showToast } from 'bolm-ui/toast';
import { createContext, useContext, useEffect, useRef } from 'react';
import { translate } from '@/lib/texts/translate';
import type { SaveGuard } from './save-guard';
import type { SaveBarSection } from './save-sections';

/** Provided by the open settings. Elsewhere, sections don't register and nobody is asked about unsaved edits. */
export const SaveBarContext = createContext<SaveGuard | null>(null);

export async function saveAll(guard: SaveGuard): Promise<boolean> {
  const hadEdits = guard.state.total > 0;
  const saved = await guard.save();
  if (saved && hadEdits) showToast({ title: translate('saved'), tone: 'ok' });
  return saved;
}

/** Registers a section's edits with the save bar while the section is shown. */
export function useSaveBarSection(section: SaveBarSection): void {
  const guard = useContext(SaveBarContext);
  const latest = useRef(section);
  latest.current = section;
  const { id, count, valid, busy, value } = section;
  useEffect(() => guard?.register(id, latest), [guard, id]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the save bar depends on these values
  useEffect(() => guard?.changed(id), [guard, id, count, valid, busy, value]);
}

export function useSaveAll(): () => void {
  const guard = useContext(SaveBarContext);
  return () => void (guard && saveAll(guard));
}

const unguarded: SaveGuard['guard'] = (action) => {
  action();
  return 'left';
};

/** Returns a function that runs an action immediately, or after the person has decided about unsaved edits. */
export function useSaveGuard(): SaveGuard['guard'] {
  return useContext(SaveBarContext)?.guard ?? unguarded;
}
