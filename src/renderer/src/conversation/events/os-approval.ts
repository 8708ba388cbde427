/*
 * Derives what an approval card says and allows from the request's metadata. approvalCardState
 * comes first: it settles the state and picks a text key, which approvalStatus later turns into
 * words. Title and place are worked out separately, with different rules for MCP servers and for
 * the app's own tools. The current time and the translate function are arguments, so the results
 * can be tested without a clock or a page.
 */
import { markCharacters } from '@shared/mark-characters';
import { recordOf, trimmedText as text } from 'bolm-ui/fields';
import type { MessageMeta } from '@/lib/records/messages';
import type { Lang, TextKey } from '@/lib/texts/translate';
import { hasText } from '@/lib/texts/translate';
import { isKnownOsDevice, type OsDeviceKind, osDeviceKey } from '@/ui/os-device';

type Meta = MessageMeta | null | undefined;
type Translate = typeof import('@/lib/texts/translate').translate;

/** Reads a text from an MCP server, and shows the codes of its deceptive characters. */
const markedText = (value: unknown): string => markCharacters(text(value));

function approvalSecondsLeft(meta: Meta, now: number): number | null {
  // A missing or unreadable deadline gives null, which means "no countdown" and must stay distinct
  // from 0, which means expired. Rounding up keeps the last fraction of a second from counting as
  // expired.
  const end = Date.parse(text(meta?.expires_at));
  return Number.isNaN(end) ? null : Math.max(0, Math.ceil((end - now) / 1000));
}

/**
 * 76 seconds become "1:16" and 65 become "1:05". There is no hour part, so an hour reads "60:00".
 */
const approvalCountdownText = (seconds: number): string =>
  `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`;

/**
 * The hintKey and the device belong together: a key ending in "On" expects a device name in its
 * text.
 */
interface ApprovalCardState {
  state: 'pending' | 'approved' | 'denied' | 'expired';
  actionable: boolean;
  hintKey: TextKey;
  device: OsDeviceKind | null;
  secondsLeft: number | null;
}

export function approvalCardState(meta: Meta, now: number, mayDecide: boolean): ApprovalCardState {
  const secondsLeft = approvalSecondsLeft(meta, now);
  const state = meta?.state;
  // A decision is checked before the deadline, so an approved request doesn't turn into an expired
  // one when its time runs out.
  if (state === 'approved' || state === 'denied') {
    const device = isKnownOsDevice(meta?.decided_on) ? meta.decided_on : null;
    const hintKey = `osApproval.${state}${device ? 'On' : ''}` as const;
    return { state, actionable: false, hintKey, device, secondsLeft };
  }
  // The deadline counts even if the stored state still says pending, so the buttons go away
  // without word from the service.
  if (state === 'expired' || secondsLeft === 0) {
    return { state: 'expired', actionable: false, hintKey: 'osApproval.expired', device: null, secondsLeft };
  }
  const hintKey = secondsLeft === null ? 'osApproval.pendingNoTime' : 'osApproval.pending';
  return { state: 'pending', actionable: mayDecide, hintKey, device: null, secondsLeft };
}

/**
 * Gives false only if both ids are known and differ.
 */
export const mayDecideApproval = (meta: Meta, myId: string | null | undefined): boolean =>
  !meta?.user_id || !myId || meta.user_id === myId;

/** Returns the service's description of the action, in the page's language if there is one. */
function approvalLabel(label: unknown, lang: Lang): string {
  if (typeof label === 'string') return markedText(label);
  const words = recordOf(label);
  // A blank text counts as missing, so a German label of " " falls back to the English one. For
  // any language but German, the fallback is German.
  return markedText(words[lang]) || markedText(words[lang === 'de' ? 'en' : 'de']);
}

export function approvalTitle(meta: Meta, name: string, lang: Lang, translate: Translate): string {
  const tool = markedText(meta?.tool);
  const mcp = meta?.source === 'mcp';
  const server = markedText(recordOf(meta?.server).name) || 'MCP';
  // The app has its own texts for this computer's tools.
  const toolKey = `osApproval.tool.${tool}`;
  // An MCP tool never gets the app's own text, even if its name matches one of the app's tools,
  // because the server chooses that name. After that comes the service's label, then a general
  // text.
  const label =
    !mcp && hasText(toolKey)
      ? translate(toolKey)
      : approvalLabel(meta?.label, lang) ||
        (mcp ? translate('osApproval.fallbackMcp', { tool, server }) : translate('osApproval.fallbackLabel'));
  const device = text(meta?.device_name);
  // For example, device_calendar_create with the device name "Pixel" uses titleDeviceOn, and
  // without a name titleDevice. MCP is checked first, so a server's tool name can't select a
  // device title.
  const title = () => {
    if (mcp) return 'titleMcp';
    if (!tool.startsWith('device_')) return 'title';
    return device ? 'titleDeviceOn' : 'titleDevice';
  };
  return translate(`osApproval.${title()}`, { name, label, device });
}

/** Returns where the action would happen, or an empty string if the service doesn't say. */
export function approvalPlace(meta: Meta, translate: Translate): string {
  const server = recordOf(meta?.server);
  const name = markedText(server.name);
  if (meta?.source === 'mcp' && name) {
    // The server's own device name is preferred over the request's. It is mentioned only for a
    // local server, since a remote one doesn't run on the person's device.
    const device = text(server.device_name) || text(meta.device_name);
    return server.location === 'local' && device
      ? translate('osApproval.onServerDevice', { server: name, device })
      : translate('osApproval.onServer', { server: name });
  }
  // An MCP request without a server name also gets here and is described by its device alone.
  const device = text(meta?.device_name);
  return device && translate('osApproval.onDevice', { device });
}

export function approvalStatus(view: ApprovalCardState, meta: Meta, translate: Translate): string {
  if (view.state === 'pending') {
    const { secondsLeft } = view;
    return secondsLeft === null
      ? ''
      : translate('osApproval.autoDeny', { time: approvalCountdownText(secondsLeft) });
  }
  // A denial caused by writing a message has its own text, which takes precedence over the device
  // where it happened.
  if (view.state === 'denied' && meta?.decided_by === 'message') {
    return translate('osApproval.deniedByMessage');
  }
  // Without a known device, the key has no "On" form, so the empty name isn't needed by the text.
  const device = view.device ? translate(osDeviceKey(view.device)) : '';
  return translate(view.hintKey, { device });
}
