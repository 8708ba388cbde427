/** Texts of the application process: German, then English. Keys ending in `Win` are for Windows. */
export const catalog = {
  'tray.stillRunning': [
    'Zavi Bolm läuft im Infobereich weiter. Beenden über das Symbol mit der rechten Maustaste.',
    'Zavi Bolm keeps running in the notification area. Right-click the icon to quit.',
  ],
  'menu.cut': ['Ausschneiden', 'Cut'],
  'menu.copy': ['Kopieren', 'Copy'],
  'menu.paste': ['Einsetzen', 'Paste'],
  'menu.selectAll': ['Alles auswählen', 'Select All'],
  'menu.lookUp': ['„{text}“ nachschlagen', 'Look Up “{text}”'],
  'menu.copyLink': ['Link kopieren', 'Copy Link'],
} as const satisfies Record<string, readonly [german: string, english: string]>;
