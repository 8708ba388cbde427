import 'bolm-ui/styles/index.css';
import './call-page.css';
import './call.css';
import { defineCritter } from 'bolm-ui/critter/element';
import { applyStoredAppearance } from 'bolm-ui/theme/theme';
import { keepCopiesClean } from 'bolm-ui/written/clean-copies';

declare global {
  interface Window {
    /** The main page may draw the call into `#root`. This page has nothing of its own. */
    bolmCallReady?: boolean;
  }
}

// The main page draws the mascots too, but a window only knows its own elements.
defineCritter();
applyStoredAppearance();
keepCopiesClean();
window.addEventListener('storage', applyStoredAppearance);
window.bolmCallReady = true;
window.dispatchEvent(new Event('bolm-call-ready'));
