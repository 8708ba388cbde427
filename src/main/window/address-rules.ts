export const isWebAddress = (address: string): boolean => /^https?:\/\//i.test(address);

/** Returns whether an address is an agent's web preview, which has a sub-domain of one of these domains. */
export const isPreviewAddress = (address: string, domains: readonly string[]): boolean => {
  const url = URL.parse(address);
  return url?.protocol === 'https:' && domains.some((domain) => url.hostname.endsWith(`.${domain}`));
};
