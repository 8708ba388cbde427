export const sameOrigin = (a: string, b: string): boolean => {
  const [first, second] = [URL.parse(a), URL.parse(b)];
  return !!first && !!second && first.protocol === second.protocol && first.host === second.host;
};

/** Compares the host and path of two `file:` addresses, but not their query or fragment. */
export const sameFile = (a: string, b: string): boolean => {
  const [first, second] = [URL.parse(a), URL.parse(b)];
  return (
    first?.protocol === 'file:' &&
    second?.protocol === 'file:' &&
    first.host === second.host &&
    pathOf(first) === pathOf(second)
  );
};

/** Returns the decoded path, because the same path can be written with and without escapes. */
const pathOf = (url: URL): string | null => {
  try {
    // The page's address has an upper-case drive letter, even if the application was started from `c:\`.
    return decodeURIComponent(url.pathname).replace(/^\/[a-z]:/, (drive) => drive.toUpperCase());
  } catch {
    return null;
  }
};
