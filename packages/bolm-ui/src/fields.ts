/** An object from outside the app, whose fields can contain anything. */
export type Fields = Record<string, unknown>;

export const isRecord = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

export const recordOf = (value: unknown): Fields => (isRecord(value) ? value : {});

export const isText = (value: unknown): value is string => typeof value === 'string';

export const textOf = (value: unknown): string => (isText(value) ? value : '');

export const trimmedText = (value: unknown): string => textOf(value).trim();

/** Also accepts numbers, since agents send them instead of texts. */
export const textOrNumber = (value: unknown): string =>
  typeof value === 'number' ? String(value) : textOf(value);
