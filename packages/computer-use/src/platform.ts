import { app } from 'electron';

/**
 * The platform that this package works for. Use it instead of `process.platform`: tests and unpackaged runs can set
 * another one.
 */
export const PLATFORM: NodeJS.Platform =
  (!app.isPackaged && (process.env.ZAVI_BOLM_OS_PLATFORM as NodeJS.Platform)) || process.platform;

export const IS_MAC = PLATFORM === 'darwin';
export const IS_WIN = PLATFORM === 'win32';
export const OS_SUPPORTED = IS_MAC || IS_WIN;

/** The word for this computer in texts for agents and people. */
export const DEVICE_WORD = IS_WIN ? 'Computer' : 'Mac';
