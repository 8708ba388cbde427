import { z } from 'zod';

/** Schemas for what a page sends. They repair rather than refuse: handlers get a complete record of the right types. */

export const nothing: z.ZodType<void> = z.unknown().transform(() => undefined);
export const text = z.string().catch('');
export const optionalText = z.string().optional().catch(undefined);
export const nullableText = z.string().nullable().catch(null);
export const flag = z.unknown().optional().transform(Boolean);
/** At least 0, rounded down; anything that is no finite number is 0. */
export const wholeNumber = z
  .number()
  .transform((value) => Math.max(0, Math.floor(value)))
  .catch(0);

export const record = <Shape extends z.ZodRawShape>(shape: Shape) =>
  z.preprocess((value) => (value !== null && typeof value === 'object' ? value : {}), z.object(shape));

/** Keeps the entries that fit and drops the others; looks at the first `most` only. */
export const list = <Entry>(entry: z.ZodType<Entry>, most?: number) =>
  z
    .unknown()
    .optional()
    .transform((value): Entry[] =>
      (Array.isArray(value) ? value.slice(0, most) : []).flatMap((item) => {
        const parsed = entry.safeParse(item);
        return parsed.success ? [parsed.data] : [];
      }),
    );
