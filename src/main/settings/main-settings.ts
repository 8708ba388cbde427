/*
 * Declares the keys of the config file and how an invalid value of each is repaired; its mode lets
 * only the file's owner read it.
 */
import { z } from 'zod';
import { settingsFile } from './settings-file';

const storedToken = z.string().optional().catch(undefined);
/**
 * Rounds before the size checks: a width of 0.4 becomes 0, fails, and both bounds fall back to
 * 1360 by 860.
 */
const pixels = z.number().transform(Math.round);

export const mainSettings = settingsFile(
  'config',
  {
    authTokenEnc: storedToken,
    refreshTokenEnc: storedToken,
    // Plain tokens come from older versions only.
    authToken: storedToken,
    refreshToken: storedToken,
    userId: z.string().catch(''),
    bolmBounds: z
      .object({
        x: pixels.optional(),
        y: pixels.optional(),
        width: pixels.refine((width) => width > 0),
        height: pixels.refine((height) => height > 0),
      })
      .catch({ width: 1360, height: 860 }),
    bolmMaximized: z.boolean().catch(false),
    trayHintShown: z.boolean().catch(false),
  },
  0o600,
);
