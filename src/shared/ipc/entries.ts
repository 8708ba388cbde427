import type { z } from 'zod';

/** One channel of a contract: its schema cleans the argument, and refuses only where the page must learn of it. */

interface Request<Argument, Answer> {
  schema: z.ZodType<Argument>;
  /** Only a type: nothing is ever stored here. */
  answer?: () => Answer;
}

interface Message<Argument> {
  schema: z.ZodType<Argument>;
}

export const request = <Argument, Answer>(schema: z.ZodType<Argument>): Request<Argument, Answer> => ({
  schema,
});
export const message = <Argument>(schema: z.ZodType<Argument>): Message<Argument> => ({ schema });
