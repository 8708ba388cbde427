import { app } from 'electron';

/**
 * The system whose rules and programs agents' actions follow. Everything in this package asks here, never
 * `process.platform`: tests and unpackaged runs may name another system.
 */
export const PLATFORM: NodeJS.Platform =
  (!app.isPackaged && (process.env.ZAVI_BOLM_OS_PLATFORM as NodeJS.Platform)) || process.platform;

export const IS_MAC = PLATFORM === 'darwin';
export const IS_WIN = PLATFORM === 'win32';
export const OS_SUPPORTED = IS_MAC || IS_WIN;

/** This computer's word in texts for agents and people. */
export const DEVICE_WORD = IS_WIN ? 'Computer' : 'Mac';
