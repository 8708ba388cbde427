/*
 * Pairs channel names with schemas that clean what a page sends, in three tables: `requests`,
 * whose channels also carry the type of an answer, and `messages` and `mainMessages`, which have
 * none. The type arguments tie each schema to the bridge's types, so a schema that lacks a
 * required field doesn't compile. Answers are only typed, so no schema here checks what a handler
 * returns. Most schemas swap bad input for a default, but `bolm:set-session` and
 * `bolm:device-set-level` fail to parse, while `bolm:talk-set` and `bolm:overlay-agents` pass on
 * whatever came as `unknown`.
 */
import { z } from 'zod';
import type {
  AttachmentRef,
  AuditEntry,
  AutoStart,
  BolmConfig,
  ClipboardFilesResult,
  DeviceAccessArea,
  DevicePageInfo,
  DeviceSettingsView,
  DeviceState,
  DownloadSaveRequest,
  DownloadSaveResult,
  IslandAgent,
  LocalServerDraft,
  LocalTestResult,
  LongApprovalState,
  MacPermissions,
  McpLocalState,
  MicrophoneStatus,
  NotifyRequest,
  NotifyState,
  OnePasswordConnectResult,
  OnePasswordPlace,
  OnePasswordState,
  OSModePermissionLevel,
  OverlayRunEvent,
  OverlayStatusEvent,
  OverlayStopResult,
  PreviewFileRequest,
  PreviewFileResult,
  RendererErrorEntry,
  RevealAttachmentResult,
  SavedDownload,
  SaveFileResult,
  SessionTokens,
  ShareFileResult,
  TalkSettingsView,
  TitleBarColors,
  TourState,
  UpdateState,
  VaultRef,
} from '../bolm-bridge';
import { flag, list, nothing, nullableText, optionalText, record, text, wholeNumber } from './clean';
import { message, request } from './entries';

/** The channels of `bolmBridge`. `window-kinds.ts` says which windows may use them. */

const attachment = record({ url: text, name: text });
/**
 * Shared by `bolm:download-save` and `bolm:download-save-as`, so a change here affects both.
 * Parsing doesn't fail: `record` first turns anything that isn't an object into `{}`, then each
 * field falls back by itself. Sending null therefore gives empty strings for `messageId`, `url`
 * and `name`, and null for both agent fields, while `{ url: 'u', agentId: 7 }` keeps its url and
 * gets a null `agentId`. Handlers must expect an empty `url`, since it is what a missing one looks
 * like.
 */
const download = record({
  messageId: text,
  url: text,
  name: text,
  agentId: nullableText,
  agentName: nullableText,
});
/**
 * Nested in the arguments of `bolm:mcp-local-test` and `bolm:mcp-local-save`. Being a `record`
 * itself, it cleans a draft of null to empty `name` and `url` and no headers, so the `id` beside
 * it survives. The fallback of `headers` covers the whole map, not single entries: `{ A: 'x', B: 7
 * }` becomes `{}` and loses A too, whereas `{ A: 'x', B: null }` stays as it is, because null is a
 * valid header value that handlers have to deal with.
 */
const draft = record({
  name: text,
  url: text,
  headers: z.record(z.string(), z.string().nullable()).catch({}),
});

/**
 * `z.object` drops keys it doesn't list. A new optional field of `NotifyRequest` would compile
 * without an entry here, yet never reach the handler. Choose between `flag` and
 * `z.boolean().catch(...)` with care: `flag` goes by truthiness, so 'yes' becomes true, while
 * `z.boolean().catch(false)` turns 'yes' into false, and the two `bolm:mcp-local-set-` channels
 * fall back to true. In `bolm:tour-seen` the floor runs before the fallback, so 2.9 gives 2 and a
 * missing version gives 1. `bolm:device-set-level` has no fallback, because any default would set
 * a level that nobody chose.
 */
export const requests = {
  'bolm:get-config': request<void, BolmConfig>(nothing),
  'bolm:open-external': request<string, void>(text),
  'bolm:is-focused': request<void, boolean>(nothing),
  'bolm:set-badge': request<number, number>(wholeNumber),
  'bolm:set-session': request<SessionTokens, void>(
    z.object(
      { token: z.string('token missing').min(1, 'token missing'), refreshToken: nullableText },
      'token missing',
    ),
  ),
  'bolm:logout': request<void, void>(nothing),
  'bolm:account-deleted': request<void, void>(nothing),
  'bolm:autostart-get': request<void, AutoStart>(nothing),
  'bolm:autostart-set': request<AutoStart, AutoStart>(record({ enabled: flag })),
  'bolm:tour-get': request<void, TourState>(nothing),
  'bolm:tour-seen': request<{ userId: string; version: number }, boolean>(
    record({ userId: text, version: z.number().transform(Math.floor).catch(1) }),
  ),

  'bolm:notify': request<NotifyRequest, boolean>(
    record({
      title: optionalText,
      subtitle: optionalText,
      body: optionalText,
      image: optionalText,
      sound: z.literal('pling').optional().catch(undefined),
      silent: flag,
      key: optionalText,
      channelId: optionalText,
      orgId: z.string().nullish().catch(undefined),
      threadRootId: nullableText,
      messageId: nullableText,
      agentId: nullableText,
      name: optionalText,
      asks: flag,
      probe: flag,
    }),
  ),
  'bolm:notify-state': request<void, NotifyState>(nothing),
  'bolm:notify-settings': request<void, void>(nothing),
  'bolm:notify-clear': request<{ keys: string[] }, number>(record({ keys: list<string>(z.string()) })),

  'bolm:save-file': request<AttachmentRef, SaveFileResult>(attachment),
  'bolm:attachment-reveal': request<AttachmentRef, RevealAttachmentResult>(attachment),
  'bolm:share-file': request<AttachmentRef, ShareFileResult>(attachment),
  'bolm:preview-file': request<PreviewFileRequest, PreviewFileResult>(
    record({ url: text, id: text, name: text, mime: nullableText }),
  ),
  'bolm:clipboard-files': request<void, ClipboardFilesResult>(nothing),
  'bolm:download-save': request<DownloadSaveRequest, DownloadSaveResult>(download),
  'bolm:download-save-as': request<DownloadSaveRequest, DownloadSaveResult>(download),
  'bolm:download-reveal': request<string, { ok: boolean }>(text),
  'bolm:download-lookup': request<string[], Record<string, SavedDownload>>(list<string>(z.string())),

  'bolm:device-page-info': request<void, DevicePageInfo>(nothing),
  'bolm:device-page-diagnostics': request<void, string>(nothing),
  'bolm:device-page-copy-diagnostics': request<void, void>(nothing),
  'bolm:device-page-reveal-data': request<void, void>(nothing),
  'bolm:device-page-clear-cache': request<void, DevicePageInfo>(nothing),
  'bolm:update-get': request<void, UpdateState>(nothing),
  'bolm:update-check': request<void, UpdateState>(nothing),
  'bolm:update-install': request<void, void>(nothing),

  'bolm:voice-status': request<void, MicrophoneStatus>(nothing),
  'bolm:voice-request-mic': request<void, MicrophoneStatus>(nothing),
  'bolm:voice-call-focus': request<'call' | 'main', boolean>(z.enum(['call', 'main']).catch('main')),
  'bolm:voice-call-size': request<boolean, boolean>(z.boolean().catch(false)),
  'bolm:voice-open-settings': request<string | undefined, void>(optionalText),
  'bolm:talk-get': request<void, TalkSettingsView>(nothing),
  // Not cleaned here, because push-to-talk has its own cleaning rules for its settings.
  'bolm:talk-set': request<unknown, TalkSettingsView>(z.unknown()),
  'bolm:talk-grant-keys': request<void, void>(nothing),

  'bolm:device-get': request<void, DeviceSettingsView>(nothing),
  'bolm:device-set-enabled': request<boolean, DeviceState>(flag),
  'bolm:device-set-name': request<string, DeviceState>(text),
  'bolm:device-set-level': request<OSModePermissionLevel, OSModePermissionLevel>(
    z.enum(['supervised', 'semi-auto', 'autonomous'], 'Unbekannte Stufe'),
  ),
  'bolm:device-set-work-when-locked': request<boolean, boolean>(z.boolean().catch(false)),
  'bolm:device-set-screen-ui': request<boolean, boolean>(z.boolean().catch(false)),
  'bolm:device-read-path-add': request<void, string[]>(nothing),
  'bolm:device-read-path-remove': request<string, string[]>(text),
  'bolm:device-mac-permissions': request<void, MacPermissions>(nothing),
  'bolm:device-grant': request<'accessibility' | 'screen', MacPermissions>(
    z.enum(['accessibility', 'screen']).catch('screen'),
  ),
  'bolm:device-audit': request<number | undefined, AuditEntry[]>(z.number().optional().catch(undefined)),
  'bolm:device-audit-clear': request<void, void>(nothing),
  'bolm:device-audit-reveal': request<void, void>(nothing),
  'bolm:device-resume': request<void, void>(nothing),

  // No tool of this build reaches calendars, contacts and the like: the list is empty, the other three requests fail.
  'bolm:device-access-get': request<void, DeviceAccessArea[]>(nothing),
  'bolm:device-access-request': request<string, DeviceAccessArea[]>(text),
  'bolm:device-access-set': request<string[], DeviceAccessArea[]>(list<string>(z.string())),
  'bolm:device-access-open-settings': request<string, void>(text),

  'bolm:long-approval-get': request<void, LongApprovalState>(nothing),

  'bolm:op-get': request<void, OnePasswordState>(nothing),
  'bolm:op-connect': request<string, OnePasswordConnectResult>(text),
  'bolm:op-save': request<{ account: string; vaults: VaultRef[] }, OnePasswordState>(
    record({ account: text, vaults: list<VaultRef>(z.object({ id: z.string(), title: text })) }),
  ),
  'bolm:op-disconnect': request<void, OnePasswordState>(nothing),
  'bolm:op-open': request<OnePasswordPlace | undefined, boolean>(
    z
      .enum(['settings', 'security', 'app', 'download', 'serviceAccount', 'vaults'])
      .optional()
      .catch(undefined),
  ),

  'bolm:mcp-local-get': request<void, McpLocalState>(nothing),
  'bolm:mcp-local-prepare': request<void, McpLocalState>(nothing),
  'bolm:mcp-local-test': request<{ draft: LocalServerDraft; id: string | null }, LocalTestResult>(
    record({ draft, id: nullableText }),
  ),
  'bolm:mcp-local-save': request<{ id: string; draft: LocalServerDraft }, McpLocalState>(
    record({ id: text, draft }),
  ),
  'bolm:mcp-local-forget': request<string, McpLocalState>(text),
  'bolm:mcp-local-set-enabled': request<boolean, McpLocalState>(z.boolean().catch(true)),
  'bolm:mcp-local-set-keep-awake': request<boolean, McpLocalState>(z.boolean().catch(true)),
};

/**
 * Every schema here ends in a fallback, so parsing yields a value whatever the page sends, and a
 * listener can't tell a default from a real value: a zoom of 1 may have been sent or may replace
 * 'big'. Numbers are checked for their type, not their range, so a zoom of 0 or -2 arrives as
 * sent. The coordinates of `bolm:titlebar-menu` fall back separately: `{ x: 'a', y: 20 }` becomes
 * `{ x: 0, y: 20 }`. An unknown `kind` of renderer error counts as 'uncaught', and its message is
 * kept.
 */
export const messages = {
  'bolm:zoom': message<number>(z.number().catch(1)),
  'bolm:native-theme': message<string>(text),
  'bolm:flush-storage': message<void>(nothing),
  'bolm:open-work': message<boolean>(z.boolean().catch(false)),
  'bolm:renderer-error': message<RendererErrorEntry>(
    record({
      kind: z.literal('caught').or(z.literal('uncaught')).catch('uncaught'),
      message: text,
      componentStack: optionalText,
    }),
  ),
  'bolm:titlebar-colors': message<TitleBarColors>(record({ color: text, symbolColor: text })),
  'bolm:titlebar-menu': message<{ x: number; y: number }>(
    record({ x: z.number().catch(0), y: z.number().catch(0) }),
  ),
};

/** Accepted only from the main window's page. */
export const mainMessages = {
  'bolm:may-leave': message<boolean>(z.boolean().catch(false)),
  'bolm:auth-window': message<boolean>(z.boolean().catch(false)),
  'bolm:long-approval-answer': message<{ id: string; allow: boolean }>(
    record({ id: text, allow: z.boolean().catch(false) }),
  ),
  'bolm:overlay-agents': message<unknown>(z.unknown()),
  'bolm:overlay-run': message<OverlayRunEvent>(record({ agentId: text, runId: nullableText, status: text })),
  'bolm:overlay-status': message<OverlayStatusEvent>(record({ agentId: text, state: text })),
  'bolm:overlay-stop-result': message<OverlayStopResult>(
    record({ id: z.number().catch(Number.NaN), ok: z.boolean().catch(false), error: optionalText }),
  ),
  /** Reports that an agent has written in the channel with this id. */
  'bolm:overlay-message': message<string>(text),
  'bolm:overlay-context': message<string | null | undefined>(
    z.string().nullable().optional().catch(undefined),
  ),
  'bolm:island-agents': message<IslandAgent[]>(
    list<IslandAgent>(
      z.object({
        id: z.string(),
        name: z.string(),
        mood: z.enum(['thinking', 'working', 'waiting', 'done', 'error']),
        line: nullableText,
        channelId: nullableText,
        orgId: nullableText,
        startedAt: z.number().nullable().catch(null),
        threadRootId: nullableText,
      }),
      50,
    ),
  ),
};
