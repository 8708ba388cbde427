export const sameOrigin = (a: string, b: string): boolean => {
  const [first, second] = [URL.parse(a), URL.parse(b)];
  return !!first && !!second && first.protocol === second.protocol && first.host === second.host;
};

/** Compares host and path of two file addresses; query and fragment are free. */
export const sameFile = (a: string, b: string): boolean => {
  const [first, second] = [URL.parse(a), URL.parse(b)];
  return (
    first?.protocol === 'file:' &&
    second?.protocol === 'file:' &&
    first.host === second.host &&
    pathOf(first) === pathOf(second)
  );
};

/** Decoded, since the same file can be written with and without escapes. */
const pathOf = (url: URL): string | null => {
  try {
    return decodeURIComponent(url.pathname);
  } catch {
    return null;
  }
};

export const isWebAddress = (address: string): boolean => /^https?:\/\//i.test(address);

/** Agents' web previews live on sub-domains of these. */
export const isPreviewAddress = (address: string, domains: readonly string[]): boolean => {
  const url = URL.parse(address);
  return url?.protocol === 'https:' && domains.some((domain) => url.hostname.endsWith(`.${domain}`));
};
