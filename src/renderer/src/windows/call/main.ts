import 'bolm-ui/styles/index.css';
import './call-page.css';
import './call.css';
import { keepCopiesClean } from 'bolm-ui/clipboard/clean-copies';
import { defineCritter } from 'bolm-ui/critter/element';
import { applyStoredAppearance } from 'bolm-ui/theme/theme';

declare global {
  interface Window {
    /** Set when the main page can render the call into `#root`. This page has no content of its own. */
    bolmCallReady?: boolean;
  }
}

// The main page renders the mascots, but each window has to register the custom element itself.
defineCritter();
applyStoredAppearance();
keepCopiesClean();
window.addEventListener('storage', applyStoredAppearance);
window.bolmCallReady = true;
window.dispatchEvent(new Event('bolm-call-ready'));
