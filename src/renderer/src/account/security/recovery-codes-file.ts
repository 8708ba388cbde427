/** A heading, an empty line, then one code a line. */
export const recoveryCodesFileText = (codes: readonly string[], header: string): string =>
  [header, '', ...codes, ''].join('\n');
