/** Returns a heading, an empty line, then one code per line. */
export const recoveryCodesFileText = (codes: readonly string[], header: string): string =>
  [header, '', ...codes, ''].join('\n');
