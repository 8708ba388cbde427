import { showToast } from 'bolm-ui/toast';
import { createContext, useContext, useEffect, useRef } from 'react';
import { translate } from '@/lib/texts/translate';
import type { SaveGuard } from './save-guard';
import type { SaveBarSection } from './save-sections';

/** Given by the settings while they are open. Outside of them sections register nowhere and nothing is asked. */
export const SaveBarContext = createContext<SaveGuard | null>(null);

export async function saveAll(guard: SaveGuard): Promise<boolean> {
  const hadEdits = guard.state.total > 0;
  const saved = await guard.save();
  if (saved && hadEdits) showToast({ title: translate('saved'), tone: 'ok' });
  return saved;
}

/** Puts a section's edits under the save bar for as long as the section is shown. */
export function useSaveBarSection(section: SaveBarSection): void {
  const guard = useContext(SaveBarContext);
  const latest = useRef(section);
  latest.current = section;
  const { id, count, valid, busy } = section;
  useEffect(() => guard?.register(id, latest), [guard, id]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: these are what the bar shows of a section
  useEffect(() => guard?.changed(id), [guard, id, count, valid, busy]);
}

export function useSaveAll(): () => void {
  const guard = useContext(SaveBarContext);
  return () => void (guard && saveAll(guard));
}

const unguarded: SaveGuard['guard'] = (action) => {
  action();
  return 'left';
};

/** Runs an action at once, or after the person has decided about unsaved edits. */
export function useSaveGuard(): SaveGuard['guard'] {
  return useContext(SaveBarContext)?.guard ?? unguarded;
}
