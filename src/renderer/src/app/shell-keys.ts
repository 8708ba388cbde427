import { isDialogOpen } from 'bolm-ui/open-layer';
import { useEffect } from 'react';
import { openNewAgent } from '@/store/panels';
import { getState } from '@/store/state';
import { latinKey } from '@/ui/latin-key';

/** The keys for the settings and a new agent. Both open over or beside the work, so they need it in sight. */
export function useShellKeys(openSettings: () => void): void {
  useEffect(() => {
    const hear = (event: KeyboardEvent) => {
      if (!(event.metaKey || event.ctrlKey)) return;
      const key = latinKey(event);
      const newAgent = event.shiftKey && !event.altKey && key === 'n';
      if (key !== ',' && !newAgent) return;
      event.preventDefault();
      if (isDialogOpen() || getState().settingsOpen !== null) return;
      if (newAgent) openNewAgent();
      else openSettings();
    };
    window.addEventListener('keydown', hear);
    return () => window.removeEventListener('keydown', hear);
  }, [openSettings]);
}
