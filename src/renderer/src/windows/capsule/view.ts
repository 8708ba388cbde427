/*
 * Bundles one payload of the capsule with the bridge and the language, so that components can take
 * a single object. `viewOf` binds language and platform into `statusOf`, so callers pass only a
 * row.
 */
import type { CapsulePayload, CapsuleRow } from '@shared/capsule/payload';
import type { OverlayBridge } from '@shared/ipc/kinds/capsule';
import { type OverlayLang, overlayLang } from '../i18n-overlay';
import { type RowStatus, statusOf } from './status';

/** Everything that all components of the capsule need. */
export interface View {
  state: CapsulePayload;
  bridge: OverlayBridge;
  lang: OverlayLang;
  statusOf(row: CapsuleRow): RowStatus;
}

export function viewOf(state: CapsulePayload, bridge: OverlayBridge): View {
  const lang = overlayLang(state.locale);
  return { state, bridge, lang, statusOf: (row) => statusOf(row, lang, state.platform) };
}
