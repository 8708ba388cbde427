import type { z } from 'zod';

/** One channel of a contract. Its schema cleans the argument, and fails only where the page must be told. */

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
