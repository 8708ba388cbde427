/**
 * Name that the Linux autostart entry shows for the application.
 */
export const APP_DISPLAY_NAME = 'Zavi Bolm';
