import 'bolm-ui/styles/index.css';
import './small-window.css';
import { applyStoredAppearance } from 'bolm-ui/theme/theme';
import { keepCopiesClean } from 'bolm-ui/written/clean-copies';
import type { ComponentType } from 'react';
import { createRoot } from 'react-dom/client';

/**
 * Starts the page of a small window. It looks like the main window, also when the person changes that one, and draws
 * nothing without the bridge of its own window.
 */
export function startPage<Bridge>(bridge: Bridge | undefined, Page: ComponentType<{ bridge: Bridge }>): void {
  const root = document.getElementById('root');
  if (!bridge || !root) return;
  applyStoredAppearance();
  window.addEventListener('storage', applyStoredAppearance);
  keepCopiesClean();
  createRoot(root).render(<Page bridge={bridge} />);
}
