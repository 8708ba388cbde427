/**
 * Types of `window.bolmBridge`, through which the main page talks to the application process, and of all records that
 * they exchange. Records hold only plain data, or bytes where the type says so.
 */

export type Unsubscribe = () => void;
export type Platform = 'darwin' | 'win32' | 'linux';

// Configuration and session

export interface BolmConfig {
  apiBase: string;
  wsBase: string;
  /** null while signed out. */
  token: string | null;
  platform: Platform;
  /** macOS only: width in pixels that the window buttons need, with the margins beside them. */
  macRailWidth?: number;
  version: string;
  /** Language tag of the operating system, such as de-DE. */
  locale: string;
  /** How many ms this computer's clock is ahead of the service's; 0 until that is known. */
  clockAhead: number;
  windowsStore: boolean;
  /** Whether start at login can be offered. The person's choice is in `AutoStart`. */
  autoStart: boolean;
  /** Whether the application can update itself. */
  updates: boolean;
}

export interface SessionTokens {
  token: string;
  refreshToken?: string | null;
}

export interface AutoStart {
  enabled: boolean;
}

export interface TourState {
  seen: Record<string, { at: number; version: number }>;
  forced: boolean;
}

export interface RendererErrorEntry {
  kind: 'caught' | 'uncaught';
  message: string;
  componentStack?: string;
}

export type NavigateSource = 'command' | 'gesture' | 'menu';

// Notifications

export interface NotifyRequest {
  title?: string;
  subtitle?: string;
  body?: string;
  /** Address of the author's picture on the service's site. */
  image?: string;
  sound?: 'pling';
  silent?: boolean;
  /** Channel id, a colon, and the thread root id or `main`. The notification can be cleared by this key. */
  key?: string;
  channelId?: string;
  orgId?: string | null;
  threadRootId?: string | null;
  messageId?: string | null;
  agentId?: string | null;
  name?: string;
  /** The author waits for the person's answer. */
  asks?: boolean;
  /** A test from the settings, which is never shown on the island. */
  probe?: boolean;
}

export type NotifyState = 'unknown' | 'ok' | 'denied';

/** The place within a channel that a click on a notification opens. */
export interface OpenPlace {
  threadRootId: string | null;
  messageId: string | null;
}

// Attachments, downloads, clipboard

export interface AttachmentRef {
  url: string;
  name: string;
}

/** If `saved` is false and `error` is missing, the person cancelled the dialog. */
export interface SaveFileResult {
  saved: boolean;
  path?: string;
  error?: string;
}

export type RevealAttachmentResult =
  | { ok: true; path: string /** Whether it had to be downloaded first. */; saved: boolean }
  | { ok: false; error: string };

export interface ShareFileResult {
  shared: boolean;
  error?: string;
}

export interface PreviewFileRequest {
  url: string;
  id: string;
  name: string;
  mime: string | null;
}

export interface PreviewFileResult {
  ok: boolean;
  /** If `ok`, how the file was shown. If not, `download` or `image` tells the page to handle the file itself. */
  mode?: 'quicklook' | 'pdf' | 'text' | 'markdown' | 'download' | 'image';
  text?: string;
  truncated?: boolean;
  error?: string;
}

export interface DownloadSaveRequest {
  messageId: string;
  url: string;
  name: string;
  agentId: string | null;
  agentName: string | null;
}

export interface DownloadSaveResult extends SaveFileResult {
  /** The message's file had been saved before and still exists. */
  already?: boolean;
}

export interface SavedDownload {
  path: string;
  /** ISO 8601, UTC. */
  at: string;
  name: string;
}

export interface DownloadSavedEvent {
  messageId: string;
  path: string;
}

export interface ClipboardFile {
  name: string;
  /** Empty if the type is unknown. */
  mime: string;
  data: Uint8Array;
}

export interface ClipboardFilesResult {
  files: ClipboardFile[];
  skipped: number;
  tooBig: string[];
  more: number;
}

// Title bar, device page, updates

export interface TitleBarColors {
  /** `#` and six hexadecimal digits, like `symbolColor`. */
  color: string;
  symbolColor: string;
}

export interface DevicePageInfo {
  version: string;
  runtimeVersion: string;
  os: string;
  arch: string;
  packaged: boolean;
  helpers: { name: string; ok: boolean }[];
  /** In bytes; null if measuring failed. */
  storage: { data: number | null; cache: number | null };
}

export interface UpdateState {
  status: 'idle' | 'checking' | 'downloading' | 'ready' | 'none' | 'error';
  version?: string;
  /** 0 to 100, one decimal. */
  percent?: number;
  transferred?: number;
  total?: number;
  message?: string;
}

// Voice and push-to-talk

export interface MicrophoneStatus {
  microphone: 'granted' | 'denied' | 'undetermined';
}

export type VoiceEvent =
  | { type: 'interrupt'; reason: 'background' }
  /** Whether push-to-talk is listening. Dictation and calls must ignore what is said in the meantime. */
  | { type: 'talk'; on: boolean };

export type TalkPlace = 'notch' | 'top' | 'corner' | 'edge' | 'off';

interface TalkNotes {
  on: boolean;
  wait: boolean;
  done: boolean;
}

export interface TalkSettings {
  catVisible: boolean;
  place: TalkPlace;
  notes: TalkNotes;
  stopKey: string;
  key: string;
  answer: 'speak' | 'show';
  edge: 'left' | 'right';
  /** Vertical centre of the cat as a fraction of the work area's height. */
  y: number;
  /** An agent id, or `auto`. */
  target: string;
}

export interface TalkSettingsView extends TalkSettings {
  keys: { id: string; label: string; note?: string }[];
  stopKeys: { id: string; label: string }[];
  mode: 'off' | 'hold' | 'toggle';
}

type TalkSettingsPatch = Partial<Omit<TalkSettings, 'notes'>> & { notes?: Partial<TalkNotes> };

export interface TalkAgent {
  id: string;
  name: string;
  icon: string | null;
  avatar_color: string | null;
  guide: boolean;
  job: string | null;
  active: boolean;
  /** Whether the setup of the workspace is finished. Only the guide has this field. */
  setup_done?: boolean;
  voice: string | null;
}

// This computer as a device for agents

export interface DeviceState {
  supported: boolean;
  enabled: boolean;
  status: 'unsupported' | 'off' | 'signed-out' | 'offline' | 'online' | 'connecting';
  transport: 'ws' | 'http' | null;
  deviceId: string;
  name: string;
  lastError: string | null;
  lastRequestAt: string | null;
}

export interface MacPermissions {
  accessibility: 'granted' | 'denied' | 'unknown';
  screen: 'granted' | 'denied' | 'restricted' | 'not-determined' | 'unknown';
}

export type OSModePermissionLevel = 'supervised' | 'semi-auto' | 'autonomous';

export interface DeviceSettingsView extends DeviceState {
  macPermissions: MacPermissions;
  level: OSModePermissionLevel;
  maxActionsPerMinute: number;
  readAllowedPaths: string[];
  workWhenLocked: boolean;
  screenUi: boolean;
}

export interface DeviceAccessArea {
  id: string;
  enabled: boolean;
  status: 'granted' | 'denied' | 'restricted' | 'not-determined' | 'none' | 'unknown';
}

export interface AuditEntry {
  tool: string;
  agentId: string | null;
  agentName: string | null;
  runId: string | null;
  args: Record<string, unknown>;
  approved: boolean;
  approvalMethod: 'auto' | 'user' | 'denied' | 'blocked';
  decidedOn?: string | null;
  /** The error as it was reported to the agent. */
  error?: string;
  /** The error in German and in English. Each is left out if it equals `error`. */
  errorDe?: string;
  errorEn?: string;
  id: string;
  timestamp: string;
  durationMs?: number;
  /** How often the same action was refused; missing if once. */
  times?: number;
  /** The service's id of a request that was run. It prevents a second run if the service repeats the request. */
  requestId?: string;
  /** The person whose agent requested the action; missing in old entries. */
  userId?: string;
}

// 1Password and local MCP servers

export interface VaultRef {
  id: string;
  title: string;
}

export interface AccountVault extends VaultRef {
  items?: number;
}

export interface OnePasswordState {
  supported: boolean;
  appFound: boolean;
  enabled: boolean;
  account: string;
  vaults: VaultRef[];
  linkId: string;
  deviceName: string;
  online: boolean;
  otherUser: boolean;
  lastCode: string | null;
}

export type OnePasswordConnectResult = { ok: true; vaults: AccountVault[] } | { ok: false; code: string };

export type OnePasswordPlace = 'settings' | 'security' | 'app' | 'download' | 'serviceAccount' | 'vaults';

export interface LocalServerDraft {
  name: string;
  url: string;
  /** null keeps the value stored for this header. */
  headers: Record<string, string | null>;
}

interface McpTool {
  name: string;
  inputSchema: Record<string, unknown>;
  title?: string;
  description?: string;
  annotations?: Record<string, unknown>;
}

export type LocalTestResult =
  { ok: true; tools: McpTool[]; serverName: string | null } | { ok: false; code: string; detail?: string };

interface McpLocalServer {
  id: string;
  name: string;
  url: string;
  headerKeys: string[];
  state: 'idle' | 'starting' | 'running' | 'error';
  lastError: string | null;
  toolsCount: number | null;
}

export interface McpLocalState {
  supported: boolean;
  enabled: boolean;
  keepAwake: boolean;
  awakeActive: boolean;
  linkId: string;
  deviceName: string;
  online: boolean;
  canEncrypt: boolean;
  servers: McpLocalServer[];
}

// Capsule and island

export interface OverlayRunEvent {
  agentId: string;
  runId: string | null;
  status: string;
}

export interface OverlayStatusEvent {
  agentId: string;
  state: string;
}

export interface OverlayStopRequest {
  id: number;
  agentId: string;
}

export interface OverlayStopResult {
  id: number;
  ok: boolean;
  error?: string;
}

export interface IslandAgent {
  id: string;
  name: string;
  mood: 'thinking' | 'working' | 'waiting' | 'done' | 'error';
  line: string | null;
  channelId: string | null;
  orgId: string | null;
  /** Start of the run, in ms since 1970. */
  startedAt: number | null;
  threadRootId: string | null;
}

/** A line's number in the whole text, and its content. */
export type NumberedLine = [number: number, text: string];

/** A request for approval that is too long for a card, so the person reads it in the main window. */
export interface LongApproval {
  id: string;
  title: string;
  /** Facts about the request other than the text, such as the file's path. */
  facts: string[];
  label: string;
  lines: NumberedLine[];
  /** Number of lines in the whole text. `lines` may be shorter, because it combines many empty lines into one entry. */
  count: number;
  expiresAt: number;
}

export interface LongApprovalState {
  approval: LongApproval | null;
}

/** Methods named `on…` add a listener and return the function that removes it. */
export interface BolmBridge {
  getConfig(): Promise<BolmConfig>;
  /** Sets the page zoom, limited to between 0.75 and 1.5. */
  setZoom(factor: number): void;
  onClockAhead(callback: (ms: number) => void): Unsubscribe;
  setNativeTheme(preference: string): void;
  /** Writes the page's storage to disk immediately. */
  flushStorage(): void;
  /** Reports whether messages are being sent or a call is running. The application waits briefly for that at quit. */
  tellOpenWork(on: boolean): void;
  /** Called before the application ends or reloads the page. The page responds with `tellMayLeave`. */
  onLeaving(callback: () => void): Unsubscribe;
  /** Responds to `onLeaving`. False: the person is being asked about unsaved work, and true follows if they agree. */
  tellMayLeave(may: boolean): void;
  /** Opens http, https and mailto addresses; ignores all others. */
  openExternal(url: string): Promise<void>;
  /** Whether the person is looking at the main window. */
  isFocused(): Promise<boolean>;
  /** Resolves to true if the island or the system shows the notification. */
  notify(request: NotifyRequest): Promise<boolean>;
  notifyState(): Promise<NotifyState>;
  onNotifyState(callback: (state: 'ok' | 'denied') => void): Unsubscribe;
  openNotifySettings(): Promise<void>;
  /** Resolves to the number of closed notifications. */
  notifyClear(keys: string[]): Promise<number>;
  setBadge(count: number): Promise<number>;
  /** Rejects with "token missing" if the token is empty. */
  setSession(session: SessionTokens): Promise<void>;
  logout(): Promise<void>;
  /** Deletes the person's data on this computer after their account was deleted. */
  accountDeleted(): Promise<void>;
  logRendererError(entry: RendererErrorEntry): void;
  /** Gives the window its compact size for the sign-in (true), or its stored size (false). */
  setAuthWindow(on: boolean): void;
  getAutoStart(): Promise<AutoStart>;
  setAutoStart(enabled: boolean): Promise<AutoStart>;
  onFocusChange(callback: (focused: boolean) => void): Unsubscribe;
  /** Called when the computer wakes up from sleep. */
  onWakeUp(callback: () => void): Unsubscribe;
  /** Buffered like `onDeepLink`. `orgId`: null means the personal space, undefined the person's current one. */
  onOpenChannel(
    callback: (id: string, orgId: string | null | undefined, place: OpenPlace) => void,
  ): Unsubscribe;
  onAuthChanged(callback: () => void): Unsubscribe;
  /** Links that arrive before the first listener is added are kept for it. */
  onDeepLink(callback: (link: string) => void): Unsubscribe;
  onFontStep(callback: (step: -1 | 0 | 1) => void): Unsubscribe;
  onNavigate(callback: (direction: -1 | 1, source: NavigateSource) => void): Unsubscribe;
  saveFile(file: AttachmentRef): Promise<SaveFileResult>;
  revealAttachment(file: AttachmentRef): Promise<RevealAttachmentResult>;
  shareFile(file: AttachmentRef): Promise<ShareFileResult>;
  previewFile(request: PreviewFileRequest): Promise<PreviewFileResult>;
  clipboardFiles(): Promise<ClipboardFilesResult>;

  titleBar: {
    setColors(colors: TitleBarColors): void;
    popupMenu(at: { x: number; y: number }): void;
  };
  devicePage: {
    info(): Promise<DevicePageInfo>;
    diagnostics(): Promise<string>;
    copyDiagnostics(): Promise<void>;
    revealData(): Promise<void>;
    clearCache(): Promise<DevicePageInfo>;
  };
  downloads: {
    save(request: DownloadSaveRequest): Promise<DownloadSaveResult>;
    saveAs(request: DownloadSaveRequest): Promise<DownloadSaveResult>;
    reveal(messageId: string): Promise<{ ok: boolean }>;
    lookup(messageIds: string[]): Promise<Record<string, SavedDownload>>;
    onSaved(callback: (saved: DownloadSavedEvent) => void): Unsubscribe;
  };
  update: {
    get(): Promise<UpdateState>;
    check(): Promise<UpdateState>;
    install(): Promise<void>;
    onState(callback: (state: UpdateState) => void): Unsubscribe;
  };
  voice: {
    status(): Promise<MicrophoneStatus>;
    requestMicrophone(): Promise<MicrophoneStatus>;
    focusCall(which: 'call' | 'main'): Promise<boolean>;
    sizeCall(wide: boolean): Promise<boolean>;
    openSettings(kind?: string): Promise<void>;
    onEvent(callback: (event: VoiceEvent) => void): Unsubscribe;
  };
  tour: {
    get(): Promise<TourState>;
    markSeen(userId: string, version: number): Promise<boolean>;
    onStart(callback: () => void): Unsubscribe;
  };
  talk: {
    get(): Promise<TalkSettingsView>;
    set(patch: TalkSettingsPatch): Promise<TalkSettingsView>;
    grantKeys(): Promise<void>;
  };
  device: {
    get(): Promise<DeviceSettingsView>;
    setEnabled(enabled: boolean): Promise<DeviceState>;
    setName(name: string): Promise<DeviceState>;
    setLevel(level: OSModePermissionLevel): Promise<OSModePermissionLevel>;
    setWorkWhenLocked(on: boolean): Promise<boolean>;
    setScreenUi(on: boolean): Promise<boolean>;
    /** Lets the person choose a folder. Resolves to all readable folders. */
    addReadPath(): Promise<string[]>;
    removeReadPath(path: string): Promise<string[]>;
    macPermissions(): Promise<MacPermissions>;
    grant(kind: 'accessibility' | 'screen'): Promise<MacPermissions>;
    /** Always empty: no tool of this build reaches calendars, contacts and the like. The next three methods fail. */
    accessGet(): Promise<DeviceAccessArea[]>;
    accessRequest(module: string): Promise<DeviceAccessArea[]>;
    accessSet(modules: string[]): Promise<DeviceAccessArea[]>;
    accessOpenSettings(module: string): Promise<void>;
    audit(count?: number): Promise<AuditEntry[]>;
    clearAudit(): Promise<void>;
    revealAudit(): Promise<void>;
    resume(): Promise<void>;
    onState(callback: (state: DeviceState) => void): Unsubscribe;
    onAudit(callback: (entry: AuditEntry) => void): Unsubscribe;
  };
  longApproval: {
    get(): Promise<LongApprovalState>;
    answer(id: string, allow: boolean): void;
    onState(callback: (state: LongApprovalState) => void): Unsubscribe;
  };
  onePassword: {
    get(): Promise<OnePasswordState>;
    connect(account: string): Promise<OnePasswordConnectResult>;
    save(choice: { account: string; vaults: VaultRef[] }): Promise<OnePasswordState>;
    disconnect(): Promise<OnePasswordState>;
    open(what: OnePasswordPlace): Promise<boolean>;
    onState(callback: (state: OnePasswordState) => void): Unsubscribe;
  };
  mcpLocal: {
    get(): Promise<McpLocalState>;
    prepare(): Promise<McpLocalState>;
    test(request: { draft: LocalServerDraft; id: string | null }): Promise<LocalTestResult>;
    save(request: { id: string; draft: LocalServerDraft }): Promise<McpLocalState>;
    forget(id: string): Promise<McpLocalState>;
    setEnabled(on: boolean): Promise<McpLocalState>;
    setKeepAwake(on: boolean): Promise<McpLocalState>;
    onState(callback: (state: McpLocalState) => void): Unsubscribe;
  };
  overlay: {
    setAgents(agents: TalkAgent[]): void;
    run(event: OverlayRunEvent): void;
    status(event: OverlayStatusEvent): void;
    onStop(callback: (request: OverlayStopRequest) => void): Unsubscribe;
    stopResult(result: OverlayStopResult): void;
    /** Reports that an agent has written in this channel. */
    message(channelId: string): void;
    /** Reports where the person is: an organisation's id, or null for the personal space. */
    setContext(orgId: string | null): void;
    /** Reports the agents that the island can show. Only the first 50 are used. */
    islandAgents(agents: IslandAgent[]): void;
  };
}

declare global {
  interface Window {
    /** Absent when the page runs outside the desktop application. */
    bolmBridge?: BolmBridge;
  }
}
