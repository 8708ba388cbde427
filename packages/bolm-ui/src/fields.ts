/** Reads values from outside, of which nobody has promised what they are. */
export type Fields = Record<string, unknown>;

export const isRecord = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** Anything else reads as a record without members. */
export const recordOf = (value: unknown): Fields => (isRecord(value) ? value : {});

export const isText = (value: unknown): value is string => typeof value === 'string';

/** Anything else reads as an empty text. */
export const textOf = (value: unknown): string => (isText(value) ? value : '');

export const trimmedText = (value: unknown): string => textOf(value).trim();

/** Agents write numbers where a text is meant. */
export const textOrNumber = (value: unknown): string =>
  typeof value === 'number' ? String(value) : textOf(value);
