import { type Fields, isRecord, textOf, trimmedText } from '../fields';
import type { KitLanguage } from '../language';
import type { NoticeLabels } from './notice-labels';

/** Whose consent is meant: the person's own, or their organisation's for all its members. */
export type NoticeContext = 'user' | 'org';

/** What a module's record tells about its privacy notice. */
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

/** `missing`: a notice has to be accepted, but there is none; `ask`: it is there to be read and accepted. */
type NoticeDecision = 'none' | 'ask' | 'missing';

export function noticeDecision(
  { privacy_notice: notice }: NoticedModule,
  ctx: NoticeContext,
): NoticeDecision {
  if (!notice?.available) return notice?.required ? 'missing' : 'none';
  // A service that doesn't tell what was accepted asks by refusing, where the consent is due.
  if (!notice.hash || !notice.accepted) return 'none';
  const { user, org } = notice.accepted;
  // What the organisation has accepted holds for its members.
  const accepted = notice.hash === org || (ctx === 'user' && notice.hash === user);
  return accepted ? 'none' : 'ask';
}

/** In an organisation it is the organisation that answers for the data. */
export const connectNoticeContext = (inOrg: boolean): NoticeContext => (inOrg ? 'org' : 'user');

interface NoticeRights {
  canManage: boolean;
  inOrg: boolean;
}

export const needsOrgAdminFirst = (module: NoticedModule, { canManage, inOrg }: NoticeRights): boolean =>
  inOrg && !canManage && noticeDecision(module, 'org') === 'ask';

export interface PrivacyNotice {
  /** Names the version that is accepted. */
  hash: string;
  /** Markdown. */
  text: string;
  publishedAt: string;
}

/** A document may come by itself, or within the refusal that asks for it. */
function documentIn(answer: unknown): Fields | null {
  if (!isRecord(answer)) return null;
  if (isRecord(answer.notice)) return answer.notice;
  return isRecord(answer.detail) ? documentIn(answer.detail) : answer;
}

/** `current` is the version that the module's record names, for a document that doesn't name its own. */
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
  /** This person can and should accept it now. */
  needs: boolean;
  title: string;
  state: string;
  hint: string;
  /** Names the button that accepts. */
  action: string;
}

export interface PrivacyStatusOptions extends NoticeRights {
  org: string;
  /** The person is about to connect: that asks by itself. */
  connecting?: boolean;
}

/** How the consent stands, where the service tells. */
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
