/** Addresses of the service's web pages, in the person's language. */

import { BOLM_SITE } from '@shared/agent-picture';

/** The company's own website, which has the imprint. */
const IMPRINT_SITE = 'https://zavi.example';

type Lang = string;

const siteLangPrefix = (lang: Lang) => (lang === 'de' ? '/de' : '');

export const legalPageUrl = (type: string, lang: Lang, suffix = '') =>
  `${BOLM_SITE}${siteLangPrefix(lang)}/legal/${type}${suffix}`;

export const integrationPageUrl = (module: string, lang: Lang) =>
  `${BOLM_SITE}${siteLangPrefix(lang)}/integrations/${encodeURIComponent(module)}`;

export const docsPageUrl = (page: string, lang: Lang, anchor = '') =>
  `${BOLM_SITE}${siteLangPrefix(lang)}/docs/${page}${anchor}`;

/** Returns the address of the page with the newest version of the app. */
export const downloadPageUrl = (lang: Lang) => `${BOLM_SITE}${siteLangPrefix(lang)}/download`;

export const imprintUrl = (lang: Lang) => `${IMPRINT_SITE}${siteLangPrefix(lang)}/legal/imprint`;

/** Changes the language of a link to a legal page, which the service sends in one language. Keeps other links. */
export function localizeLegalUrl(address: string, lang: Lang): string {
  for (const site of [BOLM_SITE, IMPRINT_SITE]) {
    if (!address.startsWith(`${site}/`)) continue;
    const page = address.slice(site.length).replace(/^\/(?:de|en)(?=\/)/, '');
    if (page.startsWith('/legal/')) return site + siteLangPrefix(lang) + page;
  }
  return address;
}

export const legalDocUrl = (document: { document_type: string; url?: string | null }, lang: Lang) =>
  document.url ? localizeLegalUrl(document.url, lang) : legalPageUrl(document.document_type, lang);
