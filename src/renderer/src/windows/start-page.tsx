import 'bolm-ui/styles/index.css';
import './small-window.css';
import { keepCopiesClean } from 'bolm-ui/clipboard/clean-copies';
import { applyStoredAppearance } from 'bolm-ui/theme/theme';
import type { ComponentType } from 'react';
import { createRoot } from 'react-dom/client';

/**
 * Renders the page of a small window with the main window's appearance, and follows changes to it. Renders nothing if
 * the window's bridge is missing.
 */
export function startPage<Bridge>(bridge: Bridge | undefined, Page: ComponentType<{ bridge: Bridge }>): void {
  const root = document.getElementById('root');
  if (!bridge || !root) return;
  applyStoredAppearance();
  window.addEventListener('storage', applyStoredAppearance);
  keepCopiesClean();
  createRoot(root).render(<Page bridge={bridge} />);
}
