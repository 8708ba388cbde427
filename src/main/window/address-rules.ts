export const isWebAddress = (address: string): boolean => /^https?:\/\//i.test(address);

/** Agents' web previews live on sub-domains of these. */
export const isPreviewAddress = (address: string, domains: readonly string[]): boolean => {
  const url = URL.parse(address);
  return url?.protocol === 'https:' && domains.some((domain) => url.hostname.endsWith(`.${domain}`));
};
