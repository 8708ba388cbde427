import { type Fields, isRecord, textOf, trimmedText } from '../fields';
import type { KitLanguage } from '../language';
import type { NoticeLabels } from './notice-labels';

/** The person consents for themselves, or their organisation for all its members. */
export type NoticeContext = 'user' | 'org';

/** The fields of a module's record that matter for its privacy notice. */
interface NoticedModule {
  connected: boolean;
  org_active?: boolean;
  privacy_notice?: {
    available: boolean;
    required?: boolean;
    hash?: string | null;
    accepted?: { user?: string | null; org?: string | null } | null;
  } | null;
}

/** `ask`: the notice has to be accepted. `missing`: a notice is required, but there is none. */
type NoticeDecision = 'none' | 'ask' | 'missing';

export function noticeDecision(
  { privacy_notice: notice }: NoticedModule,
  ctx: NoticeContext,
): NoticeDecision {
  if (!notice?.available) return notice?.required ? 'missing' : 'none';
  // A service that doesn't report consents rejects requests without one. The app asks for consent after that.
  if (!notice.hash || !notice.accepted) return 'none';
  const { user, org } = notice.accepted;
  // The organisation's consent is valid for all its members.
  const accepted = notice.hash === org || (ctx === 'user' && notice.hash === user);
  return accepted ? 'none' : 'ask';
}

/** In an organisation, the organisation is responsible for the data and has to consent. */
export const connectNoticeContext = (inOrg: boolean): NoticeContext => (inOrg ? 'org' : 'user');

interface NoticeRights {
  canManage: boolean;
  inOrg: boolean;
}

export const needsOrgAdminFirst = (module: NoticedModule, { canManage, inOrg }: NoticeRights): boolean =>
  inOrg && !canManage && noticeDecision(module, 'org') === 'ask';

export interface PrivacyNotice {
  /** Identifies the version of the notice that the person accepts. */
  hash: string;
  /** Markdown. */
  text: string;
  publishedAt: string;
}

/** Finds the notice in a response, or in the error with which the service asks for consent. */
function documentIn(answer: unknown): Fields | null {
  if (!isRecord(answer)) return null;
  if (isRecord(answer.notice)) return answer.notice;
  return isRecord(answer.detail) ? documentIn(answer.detail) : answer;
}

/** `current` is the version from the module's record, for a notice that doesn't contain its own. */
export function parsePrivacyNotice(
  answer: unknown,
  module: string,
  language: KitLanguage,
  current?: string | null,
): PrivacyNotice | null {
  const document = documentIn(answer);
  if (!document || (textOf(document.module) || module) !== module) return null;
  const { text } = document;
  const hash = trimmedText(document.hash) || current;
  const words = isRecord(text) ? textOf(text[language]) || textOf(text.en) || textOf(text.de) : textOf(text);
  if (!hash || !words.trim()) return null;
  return { hash, text: words, publishedAt: textOf(document.published_at) };
}

interface PrivacyStatusRow {
  ctx: NoticeContext;
  ok: boolean;
  /** The person should accept the notice now, and is allowed to. */
  needs: boolean;
  title: string;
  state: string;
  hint: string;
  /** The label of the button that accepts the notice. */
  action: string;
}

export interface PrivacyStatusOptions extends NoticeRights {
  org: string;
  /** The person is about to connect the module, which asks for consent anyway. */
  connecting?: boolean;
}

/** Returns the state of the consent, or nothing if the service doesn't report it. */
export function privacyStatusRows(
  module: NoticedModule,
  { canManage, inOrg, org, connecting }: PrivacyStatusOptions,
  labels: NoticeLabels,
): PrivacyStatusRow[] {
  const notice = module.privacy_notice;
  if (!notice?.available || !notice.hash || !notice.accepted) return [];
  const ctx = connectNoticeContext(inOrg);
  const ok = noticeDecision(module, ctx) === 'none';
  const inUse = inOrg ? module.org_active !== false : module.connected;
  const mayAccept = !inOrg || canManage;
  const needs = !ok && inUse && mayAccept && !connecting;
  const hint = () => {
    if (ok) return inOrg ? labels.orgOkHint : '';
    if (!mayAccept) return labels.orgAdminHint(org);
    return needs ? labels.needsHint : labels.askedHint;
  };
  return [
    {
      ctx,
      ok,
      needs,
      title: inOrg ? org : labels.you,
      state: ok ? labels.accepted : notice.accepted[ctx] ? labels.outdated : labels.open,
      hint: hint(),
      action: labels.action,
    },
  ];
}
