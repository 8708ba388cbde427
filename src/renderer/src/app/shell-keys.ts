import { isDialogOpen } from 'bolm-ui/open-layer';
import { useEffect } from 'react';
import { openNewAgent } from '@/store/panels';
import { getState } from '@/store/state';
import { latinKey } from '@/ui/latin-key';

/** Handles the shortcuts for the settings and a new agent. They do nothing while a dialog or the settings are open. */
export function useShellKeys(openSettings: () => void): void {
  useEffect(() => {
    const onKeyDown = (event: KeyboardEvent) => {
      if (!(event.metaKey || event.ctrlKey)) return;
      const key = latinKey(event);
      const newAgent = event.shiftKey && !event.altKey && key === 'n';
      if (key !== ',' && !newAgent) return;
      event.preventDefault();
      if (isDialogOpen() || getState().settingsOpen !== null) return;
      if (newAgent) openNewAgent();
      else openSettings();
    };
    window.addEventListener('keydown', onKeyDown);
    return () => window.removeEventListener('keydown', onKeyDown);
  }, [openSettings]);
}
