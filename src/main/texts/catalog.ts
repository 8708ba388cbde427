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
  'os.dialogTitle': ['Zavi Bolm – Dieser Mac', 'Zavi Bolm – This Mac'],
  'os.dialogTitleWin': ['Zavi Bolm – Dieser Computer', 'Zavi Bolm – This computer'],
  'os.someAgent': ['Ein Agent', 'An agent'],
  'os.wants': ['„{agent}“ möchte {action}.', '“{agent}” wants to {action}.'],
  'os.autoDeny': [
    'Ohne Antwort wird nach {s} Sekunden abgelehnt.',
    'Without an answer it is declined after {s} seconds.',
  ],
  'os.deny': ['Ablehnen', 'Decline'],
  'os.allow': ['Erlauben', 'Allow'],
  'os.emailUnverified': ['E-Mail-Adresse noch nicht bestätigt.', 'Email address not confirmed yet.'],
  'os.connectionLost': ['Verbindung zum Server unterbrochen.', 'Connection to the server lost.'],
  'os.pollingOnly': [
    'Keine Live-Verbindung möglich. Aufträge kommen mit kurzer Verzögerung.',
    'No live connection possible. Requests arrive with a short delay.',
  ],
} as const satisfies Record<string, readonly [german: string, english: string]>;
