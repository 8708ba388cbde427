/*
 * Starts the renderer: it applies the stored appearance, waits for the bridge's config if the page
 * has a bridge, puts both into the store, sets the language and the platform marks, and then
 * renders the app. Without a bridge the same path runs with the platform `web` and the browser's
 * language. The order matters, because the config and the language must be in place before the
 * first render. The answer about the window's focus is awaited last, so that it doesn't hold up
 * the rendering.
 */
import type { BolmBridge, BolmConfig } from '@shared/bolm-bridge';
import { setClockAhead } from '@shared/service-clock';
import { bump } from 'bolm-ui/bump';
import { KitProvider } from 'bolm-ui/provider';
import { applyStoredAppearance, stepFontSize } from 'bolm-ui/theme/theme';
import { createRoot } from 'react-dom/client';
import { policyPlatformKey } from '@/app/version-policy/client-policy';
import {
  installClientPolicyFetch,
  POLICY_REFRESH_MS,
  refreshClientPolicy,
} from '@/app/version-policy/policy-fetch';
import { UpdateHintWatcher } from '@/app/version-policy/update-hint';
import { setClientName } from '@/lib/api/client-name';
import { renewConnection } from '@/lib/api/live-socket';
import { currentLang, setLanguage } from '@/lib/texts/translate';
import { setBridge, setPlatformConfig, setState } from '@/store/state';
import { AreaCrash } from '@/ui/area-error-boundary';
import { ErrorBoundary } from '@/ui/error-boundary';
import { renderErrorHooks } from './render-errors';
import { AppRoot } from './root';
import { followSignIn, setWindowFocused } from './sign-in';
import { sendStartRequests } from './start-requests';
import { setupWindowsTitleBar } from './windows-title-bar';
import '@/store/texts';
import '@/ui/texts';
import './window-frame.css';

const CLIENT_NAMES: Record<string, string> = { win32: 'windows', darwin: 'mac' };

const page = document.documentElement;

/** Calls `apply` now and whenever the given attribute of the root element changes. */
function followMark(name: string, apply: () => void): void {
  // An observer reports only later changes, so the present value is applied by hand.
  apply();
  new MutationObserver(apply).observe(page, { attributeFilter: [name] });
}

function followZoom(): void {
  followMark('data-font-size', () => {
    // A missing property reads as an empty string, which becomes 0, and text that isn't a number
    // becomes NaN. Both fall back to a scale of 1.
    const scale = Number(getComputedStyle(page).getPropertyValue('--bw-font-scale')) || 1;
    if (window.bolmBridge) window.bolmBridge.setZoom(scale);
    else page.dataset.fontZoom = 'css';
  });
}

function followVersionPolicy(config: BolmConfig): void {
  const platform = policyPlatformKey(config.platform);
  if (!platform) return;
  installClientPolicyFetch({
    apiBase: config.apiBase,
    platform,
    version: config.version,
    lang: currentLang,
  });
  void refreshClientPolicy({ force: true });
  setInterval(() => void refreshClientPolicy({ force: true }), POLICY_REFRESH_MS);
}

/** Keeps track of how far this computer's clock is wrong. After a correction, the views update their times. */
function followClock(config: BolmConfig | undefined, bridge: BolmBridge | undefined): void {
  setClockAhead(config?.clockAhead ?? 0);
  bridge?.onClockAhead((ms) => {
    // The offset is set before `bump`, so that the views read the corrected time when they update.
    setClockAhead(ms);
    bump();
  });
}

export async function bootRenderer(): Promise<void> {
  const bridge = window.bolmBridge;
  applyStoredAppearance();
  followZoom();

  // Subscribed before anything is loaded, so that a change of the window's focus during the start isn't missed.
  let focused: boolean | undefined;
  bridge?.onFocusChange((value) => {
    focused = value;
  });
  // Asked now but awaited at the end. A request that fails counts as focused, and so does a page
  // without a bridge.
  const asksFocus = bridge?.isFocused().catch(() => true) ?? true;
  const config = await bridge?.getConfig();
  if (config) setPlatformConfig(config);
  followClock(config, bridge);
  setBridge(bridge);
  setLanguage(config?.locale ?? navigator.language);
  const platform = config?.platform ?? 'web';
  page.dataset.platform = platform;
  setupWindowsTitleBar(platform, currentLang() === 'en' ? 'Menu' : 'Menü');
  // `win32` becomes `windows`, a platform that isn't in the table keeps its own name, and without
  // a config the name is null.
  setClientName(config ? (CLIENT_NAMES[platform] ?? platform) : null);
  if (config) {
    followVersionPolicy(config);
    sendStartRequests(config);
  }
  if (config?.macRailWidth) page.style.setProperty('--mac-rail-width', `${config.macRailWidth}px`);
  if (bridge && platform !== 'darwin') {
    // Without a mark on the root element, the native theme follows the system.
    followMark('data-theme', () => bridge.setNativeTheme(page.dataset.theme ?? 'system'));
  }

  createRoot(document.getElementById('root')!, renderErrorHooks).render(
    <KitProvider>
      <ErrorBoundary
        fallback={(error, retry) => <AreaCrash className="root-crash" error={error} onRetry={retry} />}
      >
        <AppRoot />
      </ErrorBoundary>
      <UpdateHintWatcher />
    </KitProvider>,
  );

  // A window that starts hidden must not mark messages as read.
  const attentive = () => focused === true && document.visibilityState === 'visible';
  setState({ focused: attentive() });
  // `attend` reads `focused`, so the listener registered at the start must have stored the new
  // value before this one runs.
  const attend = () => setWindowFocused(attentive());
  document.addEventListener('visibilitychange', attend);
  bridge?.onFocusChange((value) => {
    attend();
    if (value) void refreshClientPolicy();
  });
  bridge?.onWakeUp(renewConnection);
  bridge?.onFontStep((step) => {
    stepFontSize(step);
    window.dispatchEvent(new Event('bolm-font-size'));
  });
  followSignIn(config, bridge);
  const hasFocus = await asksFocus;
  // An event that came in meanwhile is newer than the answer. If the window lost the focus during
  // the start, `focused` is already false and stays so, even if the answer says true.
  focused ??= hasFocus;
  setState({ focused: attentive() });
}
