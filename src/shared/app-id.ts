/** Identifies the application to the operating system. The installer uses the same id. */
export const APP_ID = 'example.zavi.bolm';
