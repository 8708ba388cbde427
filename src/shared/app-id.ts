/** What the systems know the application by; the installer uses the same. */
export const APP_ID = 'example.zavi.bolm';
