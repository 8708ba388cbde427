import type {
  AuditEntry,
  DeviceState,
  DownloadSavedEvent,
  LongApprovalState,
  McpLocalState,
  NavigateSource,
  NotifyState,
  OnePasswordState,
  OpenPlace,
  OverlayStopRequest,
  UpdateState,
  VoiceEvent,
} from '../bolm-bridge';

/** Events from the application process to the main page, with their arguments. */
export interface Events {
  'bolm:auth-changed': [];
  'bolm:clock-ahead': [ms: number];
  'bolm:deep-link': [link: string];
  'bolm:device-audit-entry': [entry: AuditEntry];
  'bolm:device-state': [state: DeviceState];
  'bolm:download-saved': [saved: DownloadSavedEvent];
  'bolm:focus-changed': [focused: boolean];
  'bolm:font-step': [step: -1 | 0 | 1];
  'bolm:leaving': [];
  'bolm:long-approval-state': [state: LongApprovalState];
  'bolm:mcp-local-state': [state: McpLocalState];
  'bolm:navigate': [direction: -1 | 1, source: NavigateSource];
  'bolm:notify-state': [state: NotifyState];
  'bolm:op-state': [state: OnePasswordState];
  'bolm:open-channel': [id: string, orgId?: string | null, place?: OpenPlace];
  'bolm:overlay-stop': [request: OverlayStopRequest];
  'bolm:tour-start': [];
  'bolm:update-state': [state: UpdateState];
  'bolm:voice-event': [event: VoiceEvent];
  'bolm:woke-up': [];
}
