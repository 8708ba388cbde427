import type { z } from 'zod';

/** Types of a contract's channels. Schemas replace invalid values with defaults, unless the page must get an error. */

interface Request<Argument, Answer> {
  schema: z.ZodType<Argument>;
  /** Carries only the type of the answer, and never has a value. */
  answer?: () => Answer;
}

interface Message<Argument> {
  schema: z.ZodType<Argument>;
}

export const request = <Argument, Answer>(schema: z.ZodType<Argument>): Request<Argument, Answer> => ({
  schema,
});
export const message = <Argument>(schema: z.ZodType<Argument>): Message<Argument> => ({ schema });
