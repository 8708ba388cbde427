/** The region whose flag represents a language. An empty region means no flag. */
// biome-ignore format: a table
const LOCALE_REGIONS: Record<string, string> = {
  de: 'DE', 'de-de': 'DE', 'de-at': 'AT', 'de-ch': 'CH',
  en: 'GB', 'en-gb': 'GB', 'en-us': 'US', 'en-au': 'AU', 'en-ca': 'CA', 'en-ie': 'IE', 'en-in': 'IN',
  fr: 'FR', 'fr-fr': 'FR', 'fr-ca': 'CA', 'fr-ch': 'CH', 'fr-be': 'BE',
  es: 'ES', 'es-es': 'ES', 'es-mx': 'MX', 'es-419': '', 'es-ar': 'AR',
  pt: 'PT', 'pt-pt': 'PT', 'pt-br': 'BR', it: 'IT', nl: 'NL', 'nl-be': 'BE',
  pl: 'PL', cs: 'CZ', sk: 'SK', hu: 'HU', ro: 'RO', bg: 'BG', hr: 'HR', sl: 'SI', sr: 'RS', el: 'GR',
  tr: 'TR', ru: 'RU', uk: 'UA', sv: 'SE', da: 'DK', nb: 'NO', no: 'NO', nn: 'NO', fi: 'FI', is: 'IS',
  et: 'EE', lv: 'LV', lt: 'LT', ja: 'JP', ko: 'KR', zh: 'CN', 'zh-cn': 'CN', 'zh-tw': 'TW', 'zh-hk': 'HK',
  hi: 'IN', th: 'TH', vi: 'VN', id: 'ID', ms: 'MY', he: 'IL',
  ar: '', ca: '', eu: '', gl: '', eo: '', la: '',
};

/** These languages are spoken in so many places that their names always include the region. */
const REGION_LANGUAGES = new Set(['de', 'en', 'fr', 'es', 'pt', 'nl', 'zh', 'ar']);

export interface LanguageInfo {
  code: string;
  /** The language's name in that language itself. */
  own: string;
  /** The language's name in the language of the page. */
  ui: string;
  region: string | null;
  tip: string;
}

const normaliseLocale = (code: string) => code.trim().replaceAll('_', '-').toLowerCase();

function localeRegion(code: string): string | null {
  const locale = normaliseLocale(code);
  const [base = '', second = ''] = locale.split('-');
  if (Object.hasOwn(LOCALE_REGIONS, locale)) return LOCALE_REGIONS[locale] || null;
  if (/^[a-z]{2}$/.test(second)) return second.toUpperCase();
  return (Object.hasOwn(LOCALE_REGIONS, base) && LOCALE_REGIONS[base]) || null;
}

/** Returns the platform's name for a language or region, or null if it has none. */
function displayName(code: string, language: string, type: 'language' | 'region'): string | null {
  try {
    const name = new Intl.DisplayNames([language], { type }).of(code);
    return name && name.toLowerCase() !== code.toLowerCase() ? name : null;
  } catch {
    return null;
  }
}

function capitalised(name: string, language: string): string {
  const [first = '', ...rest] = name;
  try {
    return first.toLocaleUpperCase(language) + rest.join('');
  } catch {
    return first.toUpperCase() + rest.join('');
  }
}

export function languageInfo(given: string, uiLanguage: string, name?: string): LanguageInfo {
  const code = normaliseLocale(given);
  const [base = '', part] = code.split('-');
  const region = localeRegion(code);
  const own = name || displayName(code, code, 'language') || displayName(base, base, 'language') || given;
  const ui = capitalised(displayName(base, uiLanguage, 'language') ?? own, uiLanguage);
  let tip = `${ui} · ${code}`;
  if (region && (REGION_LANGUAGES.has(base) || part)) {
    const place = displayName(region, uiLanguage, 'region');
    tip = `${ui}${place ? ` (${place})` : ''} · ${base}-${region}`;
  }
  return { code, own: name ?? capitalised(own, base), ui, region, tip };
}

export function matchesLanguageQuery({ own, ui, code, tip }: LanguageInfo, query: string): boolean {
  const wanted = query.trim().toLowerCase();
  return [own, ui, code, tip].some((text) => text.toLowerCase().includes(wanted));
}

export const languageShortCode = (code: string): string =>
  (normaliseLocale(code).split('-')[0] ?? '').slice(0, 3).toUpperCase();

/** Returns a region's flag emoji, which consists of the region's two letters as regional indicator symbols. */
export const flagEmoji = (region: string): string =>
  String.fromCodePoint(...[...region].map((letter) => 0x1f1e6 + letter.charCodeAt(0) - 65));
