/*
 * Decides what to tell a person about the data a module delivers, then puts it into words.
 * `modulePrivacyAdvice` picks one case of `PrivacyAdvice`, and `privacyAdviceText` turns that case
 * into a sentence. A hint passes through as it is, while the other cases go through `translate`.
 */
import {
  PERSONAL_DATA_KINDS,
  type PrivacyDataKind,
  type PrivacyModuleEntry,
} from '@/lib/api/privacy-settings';
import { type Lang, translate } from '@/lib/texts/translate';

type PrivacyAdvice =
  | { kind: 'hint'; text: string }
  | { kind: 'unknown' }
  | { kind: 'none' }
  /** `only` means that none of the data is personal. The text then says "Only delivers …". */
  | { kind: 'data'; data: PrivacyDataKind[]; only: boolean };

/** Describes the data that a module delivers, either in its own words or by the kinds that it declares. */
export function modulePrivacyAdvice(
  { privacy, privacy_hint: hint }: PrivacyModuleEntry,
  lang: Lang,
): PrivacyAdvice {
  // Uses the hint in the other language if there is none in `lang`. A hint of nothing but spaces
  // counts as no hint.
  const text = (hint?.[lang] ?? hint?.[lang === 'de' ? 'en' : 'de'])?.trim();
  if (text) return { kind: 'hint', text };
  if (!privacy?.declared) return { kind: 'unknown' };
  if (privacy.data.length === 0) return { kind: 'none' };
  const isPersonal = (kind: PrivacyDataKind) => PERSONAL_DATA_KINDS.includes(kind);
  const personal = privacy.data.filter(isPersonal);
  const others = privacy.data.filter((kind) => !isPersonal(kind));
  // Personal kinds come first, and both groups keep their declared order.
  return { kind: 'data', data: [...personal, ...others], only: personal.length === 0 };
}

export const modulePrivacyRecommended = ({ privacy }: PrivacyModuleEntry): boolean =>
  privacy?.recommended ?? true;

export function joinWithAnd(texts: readonly string[]): string {
  // No texts give an empty string, and one text stands alone. For a, b and c, a comma joins the
  // first two and the translated word precedes c.
  const last = texts.at(-1) ?? '';
  if (texts.length < 2) return last;
  return `${texts.slice(0, -1).join(', ')} ${translate('privacy.advice.and')} ${last}`;
}

export function privacyAdviceText(advice: PrivacyAdvice): string {
  if (advice.kind === 'hint') return advice.text;
  if (advice.kind === 'unknown') return translate('privacy.advice.unknown');
  if (advice.kind === 'none') return translate('privacy.advice.deliversNone');
  const list = joinWithAnd(advice.data.map((kind) => translate(`privacy.advice.data.${kind}`)));
  return translate(advice.only ? 'privacy.advice.deliversOnly' : 'privacy.advice.delivers', { list });
}
