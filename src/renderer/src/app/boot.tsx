import type { BolmConfig } from '@shared/bolm-bridge';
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
import { ApiClient } from '@/lib/api/api-client';
import { setClientName } from '@/lib/api/client-name';
import { currentLang, setLanguage } from '@/lib/texts/translate';
import { endSession, startSession } from '@/store/session';
import { setBridge, setPlatformConfig, setState } from '@/store/state';
import { onWindowFocus } from '@/store/window-focus';
import { AreaCrash } from '@/ui/area-error-boundary';
import { ErrorBoundary } from '@/ui/error-boundary';
import { renderErrorHooks } from './render-errors';
import { AppRoot, loadWorkspaceLayout } from './root';
import { setupWindowsTitleBar } from './windows-title-bar';
import '@/store/texts';
import '@/ui/texts';

const CLIENT_NAMES: Record<string, string> = { win32: 'windows', darwin: 'mac' };

const page = document.documentElement;

/** Calls now and whenever one of the root element's marks changes. */
function followMark(name: string, apply: () => void): void {
  apply();
  new MutationObserver(apply).observe(page, { attributeFilter: [name] });
}

function followZoom(): void {
  followMark('data-font-size', () => {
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

const clientFor = (config: BolmConfig | undefined) =>
  config?.token ? new ApiClient(config.apiBase, config.wsBase, config.token) : undefined;

export async function bootRenderer(): Promise<void> {
  const bridge = window.bolmBridge;
  applyStoredAppearance();
  followZoom();

  // The window is shown while the page still loads: what it tells until then must not get lost.
  let focused: boolean | undefined;
  bridge?.onFocusChange((value) => {
    focused = value;
  });
  const [config, hasFocus] = await Promise.all([
    bridge?.getConfig(),
    bridge?.isFocused().catch(() => true) ?? true,
  ]);
  focused ??= hasFocus;
  if (config) setPlatformConfig(config);
  setBridge(bridge);
  setLanguage(config?.locale ?? navigator.language);
  const platform = config?.platform ?? 'web';
  page.dataset.platform = platform;
  setupWindowsTitleBar(platform, currentLang() === 'en' ? 'Menu' : 'Menü');
  setClientName(config ? (CLIENT_NAMES[platform] ?? platform) : null);
  if (config) followVersionPolicy(config);
  if (config?.macRailWidth) page.style.setProperty('--mac-rail-width', `${config.macRailWidth}px`);
  if (bridge && platform !== 'darwin') {
    followMark('data-theme', () => bridge.setNativeTheme(page.dataset.theme ?? 'system'));
  }

  // Whoever is signed in waits for nothing else: it comes while the first picture is drawn.
  if (config?.token) void loadWorkspaceLayout().catch(() => {});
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

  // A window that starts hidden must not mark anything read.
  const attentive = () => focused === true && document.visibilityState === 'visible';
  setState({ focused: attentive() });
  const attend = () => onWindowFocus(attentive());
  document.addEventListener('visibilitychange', attend);
  bridge?.onFocusChange((value) => {
    attend();
    if (value) void refreshClientPolicy();
  });
  bridge?.onFontStep((step) => {
    stepFontSize(step);
    window.dispatchEvent(new Event('bolm-font-size'));
  });
  let changes = 0;
  bridge?.onAuthChanged(async () => {
    const change = ++changes;
    endSession();
    const next = await bridge.getConfig();
    // Two sessions at once would each keep a live connection.
    if (change !== changes) return;
    setPlatformConfig(next);
    await startSession(clientFor(next), bridge);
  });
  await startSession(clientFor(config), bridge);
}
