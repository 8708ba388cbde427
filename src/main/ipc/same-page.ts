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
    // The page's address always names the drive in upper case; a start from `c:\` would not match it.
    return decodeURIComponent(url.pathname).replace(/^\/[a-z]:/, (drive) => drive.toUpperCase());
  } catch {
    return null;
  }
};
