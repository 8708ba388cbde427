import { z } from 'zod';

/** Schemas for data from pages. They replace invalid values instead of failing, so handlers get complete records. */

export const nothing: z.ZodType<void> = z.unknown().transform(() => undefined);
export const text = z.string().catch('');
export const optionalText = z.string().optional().catch(undefined);
export const nullableText = z.string().nullable().catch(null);
export const flag = z.unknown().optional().transform(Boolean);
/** Rounds down. Negative numbers, and anything that isn't a finite number, become 0. */
export const wholeNumber = z
  .number()
  .transform((value) => Math.max(0, Math.floor(value)))
  .catch(0);

export const record = <Shape extends z.ZodRawShape>(shape: Shape) =>
  z.preprocess((value) => (value !== null && typeof value === 'object' ? value : {}), z.object(shape));

/** Keeps the valid entries among the first `most`, and drops all others. */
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
