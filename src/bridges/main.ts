/*
 * Builds the `bolmBridge` object through which the main page reaches the application process.
 * Calls made with `ask` return a promise of the answer, those made with `tell` return nothing, and
 * subscriptions return a function that ends them. Events that may come before the page listens are
 * buffered, and the configuration is requested right away for the first `getConfig`. Where values
 * are checked here, unexpected ones are replaced by a default or ignored.
 */
import type { BolmBridge, OpenPlace } from '@shared/bolm-bridge';
import { contextBridge, webFrame } from 'electron';
import { ask, subscribe, subscribeBuffered, tell } from './calls';
import { earlyAnswer } from './early-answer';

/**
 * Keeps an empty text as it is. In `onOpenChannel`, an organization id that is `undefined` stays
 * so, while any other value that isn't text becomes null.
 */
const textOrNull = (value: unknown) => (typeof value === 'string' ? value : null);

/**
 * Gives an object with both ids whatever arrives: for `undefined`, or for ids that aren't text,
 * they are null.
 */
const placeOf = (value: unknown): OpenPlace => {
  const place = (value ?? {}) as Record<string, unknown>;
  return { threadRootId: textOrNull(place.threadRootId), messageId: textOrNull(place.messageId) };
};

/**
 * Shared by the bridge and by the early configuration below. Because `config.drop` is registered
 * before any callback of the page, it runs first, and a page that calls `getConfig` in its own
 * callback gets a new response instead of the outdated one.
 */
const onAuthChanged = subscribe('bolm:auth-changed');
// The call window, which the main page has opened, never needs the configuration.
const config = earlyAnswer(ask('bolm:get-config'), !window.opener);
// The configuration contains the token, so a change of the sign-in makes it outdated.
onAuthChanged(config.drop);

const bridge: BolmBridge = {
  getConfig: config.get,
  setZoom(factor) {
    // Limits the factor to 0.75 to 1.5: 3 becomes 1.5 and 0.5 becomes 0.75. Zero and values that
    // aren't numbers fall back to 1 before the limits apply.
    const zoom = Math.min(1.5, Math.max(0.75, Number(factor) || 1));
    // Chromium's zoom is used instead of CSS, so that tooltips and menus measure correctly.
    webFrame.setZoomFactor(zoom);
    // Reports the limited factor, so that the application process knows the zoom that is really
    // set and not the one requested.
    tell('bolm:zoom')(zoom);
  },
  onClockAhead: subscribeBuffered('bolm:clock-ahead', (ms) => [Number(ms) || 0] as const),
  setNativeTheme: tell('bolm:native-theme'),
  flushStorage: tell('bolm:flush-storage'),
  tellOpenWork: tell('bolm:open-work'),
  onLeaving: subscribe('bolm:leaving', (callback) => () => callback()),
  tellMayLeave: tell('bolm:may-leave'),
  openExternal: ask('bolm:open-external'),
  isFocused: ask('bolm:is-focused'),
  notify: ask('bolm:notify'),
  notifyState: ask('bolm:notify-state'),
  onNotifyState: subscribe('bolm:notify-state', (callback) => (state) => {
    // Every state other than `denied` reaches the page as `ok`, an unknown one included.
    callback(state === 'denied' ? 'denied' : 'ok');
  }),
  openNotifySettings: ask('bolm:notify-settings'),
  // A channel takes a single argument, so the keys are wrapped in an object. Other calls with
  // positional arguments do the same.
  notifyClear: (keys) => ask('bolm:notify-clear')({ keys }),
  setBadge: ask('bolm:set-badge'),
  setSession: ask('bolm:set-session'),
  logout: ask('bolm:logout'),
  accountDeleted: ask('bolm:account-deleted'),
  logRendererError: tell('bolm:renderer-error'),
  setAuthWindow: tell('bolm:auth-window'),
  getAutoStart: ask('bolm:autostart-get'),
  setAutoStart: (enabled) => ask('bolm:autostart-set')({ enabled }),
  onFocusChange: subscribe('bolm:focus-changed', (callback) => (focused) => callback(Boolean(focused))),
  onWakeUp: subscribe('bolm:woke-up'),
  onOpenChannel: subscribeBuffered(
    'bolm:open-channel',
    (id, orgId, place) =>
      [String(id), orgId === undefined ? undefined : textOrNull(orgId), placeOf(place)] as const,
  ),
  onAuthChanged,
  onDeepLink: subscribeBuffered('bolm:deep-link', (link) => [String(link)] as const),
  onFontStep: subscribe('bolm:font-step', (callback) => (step) => {
    // Passes on steps of exactly 1 or -1. Anything else, such as 2, becomes 0.
    callback(step === 1 || step === -1 ? step : 0);
  }),
  onNavigate: subscribe('bolm:navigate', (callback) => (direction, source) => {
    // Any direction but 1 counts as -1, and an unknown source counts as `menu`, so 0 with no
    // source arrives as -1 and `menu`.
    callback(direction === 1 ? 1 : -1, source === 'command' || source === 'gesture' ? source : 'menu');
  }),
  saveFile: ask('bolm:save-file'),
  revealAttachment: ask('bolm:attachment-reveal'),
  shareFile: ask('bolm:share-file'),
  previewFile: ask('bolm:preview-file'),
  clipboardFiles: ask('bolm:clipboard-files'),

  titleBar: {
    setColors: tell('bolm:titlebar-colors'),
    popupMenu: tell('bolm:titlebar-menu'),
  },
  devicePage: {
    info: ask('bolm:device-page-info'),
    diagnostics: ask('bolm:device-page-diagnostics'),
    copyDiagnostics: ask('bolm:device-page-copy-diagnostics'),
    revealData: ask('bolm:device-page-reveal-data'),
    clearCache: ask('bolm:device-page-clear-cache'),
  },
  downloads: {
    save: ask('bolm:download-save'),
    saveAs: ask('bolm:download-save-as'),
    reveal: ask('bolm:download-reveal'),
    lookup: ask('bolm:download-lookup'),
    onSaved: subscribe('bolm:download-saved'),
  },
  update: {
    get: ask('bolm:update-get'),
    check: ask('bolm:update-check'),
    install: ask('bolm:update-install'),
    onState: subscribe('bolm:update-state'),
  },
  voice: {
    status: ask('bolm:voice-status'),
    requestMicrophone: ask('bolm:voice-request-mic'),
    focusCall: ask('bolm:voice-call-focus'),
    sizeCall: ask('bolm:voice-call-size'),
    openSettings: ask('bolm:voice-open-settings'),
    onEvent: subscribe('bolm:voice-event'),
  },
  tour: {
    get: ask('bolm:tour-get'),
    markSeen: (userId, version) => ask('bolm:tour-seen')({ userId, version }),
    onStart: subscribe('bolm:tour-start', (callback) => () => callback()),
  },
  talk: {
    get: ask('bolm:talk-get'),
    set: ask('bolm:talk-set'),
    grantKeys: ask('bolm:talk-grant-keys'),
  },
  device: {
    get: ask('bolm:device-get'),
    setEnabled: ask('bolm:device-set-enabled'),
    setName: ask('bolm:device-set-name'),
    setLevel: ask('bolm:device-set-level'),
    setWorkWhenLocked: ask('bolm:device-set-work-when-locked'),
    setScreenUi: ask('bolm:device-set-screen-ui'),
    addReadPath: ask('bolm:device-read-path-add'),
    removeReadPath: ask('bolm:device-read-path-remove'),
    macPermissions: ask('bolm:device-mac-permissions'),
    grant: ask('bolm:device-grant'),
    accessGet: ask('bolm:device-access-get'),
    accessRequest: ask('bolm:device-access-request'),
    accessSet: ask('bolm:device-access-set'),
    accessOpenSettings: ask('bolm:device-access-open-settings'),
    audit: ask('bolm:device-audit'),
    clearAudit: ask('bolm:device-audit-clear'),
    revealAudit: ask('bolm:device-audit-reveal'),
    resume: ask('bolm:device-resume'),
    onState: subscribe('bolm:device-state'),
    onAudit: subscribe('bolm:device-audit-entry'),
  },
  longApproval: {
    get: ask('bolm:long-approval-get'),
    // Sent as a message, so the page gets no promise to wait for, unlike with `get`.
    answer: (id, allow) => tell('bolm:long-approval-answer')({ id, allow }),
    onState: subscribe('bolm:long-approval-state'),
  },
  onePassword: {
    get: ask('bolm:op-get'),
    connect: ask('bolm:op-connect'),
    save: ask('bolm:op-save'),
    disconnect: ask('bolm:op-disconnect'),
    open: ask('bolm:op-open'),
    onState: subscribe('bolm:op-state'),
  },
  mcpLocal: {
    get: ask('bolm:mcp-local-get'),
    prepare: ask('bolm:mcp-local-prepare'),
    test: ask('bolm:mcp-local-test'),
    save: ask('bolm:mcp-local-save'),
    forget: ask('bolm:mcp-local-forget'),
    setEnabled: ask('bolm:mcp-local-set-enabled'),
    setKeepAwake: ask('bolm:mcp-local-set-keep-awake'),
    onState: subscribe('bolm:mcp-local-state'),
  },
  overlay: {
    setAgents: tell('bolm:overlay-agents'),
    run: tell('bolm:overlay-run'),
    status: tell('bolm:overlay-status'),
    onStop: subscribe('bolm:overlay-stop', (callback) => (request) => {
      // Ignores a request without a numeric id and a text agent id. The callback then isn't
      // called.
      if (typeof request?.id !== 'number' || typeof request.agentId !== 'string') return;
      callback({ id: request.id, agentId: request.agentId });
    }),
    stopResult: tell('bolm:overlay-stop-result'),
    message: tell('bolm:overlay-message'),
    setContext: tell('bolm:overlay-context'),
    // Sends at most the first 50 agents, and an empty list if the value isn't an array.
    islandAgents: (agents) => tell('bolm:island-agents')(Array.isArray(agents) ? agents.slice(0, 50) : []),
  },
};

// The page receives a copy of the bridge, so the object must be complete before this call.
contextBridge.exposeInMainWorld('bolmBridge', bridge);
