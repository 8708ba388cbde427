/*
 * Turns the German text of a refusal or failure into English with a table of patterns. `forPerson`
 * asks for the language on each call and returns the text unchanged unless that is English;
 * otherwise `inEnglish` runs it through the whole table. The table's order is part of its logic: a
 * longer phrase has to stand before a shorter one that it contains, as `Befehl nennt einen
 * geschützten Ort` does before `Befehl nennt `. The other way round, the short one would match
 * first and leave "the command names einen geschützten Ort".
 */
import { surroundings } from './setup';

/**
 * Agents are answered in German, and the log keeps what they were told. An English reader gets these phrases of it in
 * English; what stands between them, as names and paths, stays.
 */
const PHRASES: [german: RegExp, english: string][] = [
  // What was refused
  [/^Gesperrt: /, 'Blocked: '],
  [/ Schlüssel, Passwörter, Browser-Daten und die Daten von Zavi Bolm sind für Agents immer tabu.*$/, ''],
  [/Zugriff verweigert \(geschützter Pfad\)/, 'protected path'],
  [/Zugriff verweigert -- /, ''],
  [/darin liegt ein geschützter Ort/, 'it holds a protected place'],
  [/Befehl nennt einen geschützten Ort/, 'the command names a protected place'],
  [/Befehl nennt /, 'the command names '],
  [/Befehl ist zu lang, um ihn zu prüfen/, 'the command is too long to be checked'],
  [/geschützte Datei/, 'protected file'],
  [/geschützter Ort/, 'protected place'],
  [/Daten der App Zavi Bolm/, "Zavi Bolm's own data"],
  [/Das käme aus der Zwischenablage ins Terminal/, 'pasting this into the terminal'],
  [/Das käme aus der Zwischenablage in den Dateimanager/, 'pasting this into the file manager'],
  [/^In der Zwischenablage/, 'In the clipboard'],
  [/Fenster von Zavi Bolm .* bedient der Agent nicht\./, "agents don't operate Zavi Bolm's own windows."],
  [
    /Sicherheitsdialog des Systems \((.*)\) -- .*$/,
    'security dialog of the system ($1), only a person answers it.',
  ],
  [/Sicherheitsdialog des Systems offen/, 'a security dialog of the system is open'],
  [/(^|: )([^:]+) bedient der Agent nicht \(.*\)\./, "$1agents don't operate $2."],
  [/Rechtsklick fügt in Windows-Terminals.*$/, 'a right click would paste into the terminal.'],
  [/Unklar, welche App vorne ist/, "it isn't clear which app is in front"],
  [/ -- Tastatur gesperrt\./, ', so no keys are pressed.'],
  [
    /^Inzwischen ist ein Terminal vorne.*$/,
    'A terminal has come to the front, which needs its own approval.',
  ],
  [/^Die Zwischenablage hat sich.*$/, 'The clipboard has changed since it was approved. Nothing was pasted.'],
  [
    /^Das Ziel hat sich seit der Freigabe geändert (.*) -- .*$/,
    'The place has changed since it was approved $1.',
  ],
  // Who may, and when
  [/^Unbekanntes Werkzeug/, 'Unknown tool'],
  [/^Dieser Agent darf .* nur ansehen.*$/, 'This agent may only look at this computer.'],
  [/^Dieser Agent darf .* nicht benutzen\./, 'This agent may not use this computer.'],
  [/^Zu viele Aktionen \(mehr als (\d+).*$/, 'Too many actions (more than $1 per minute).'],
  [/^Der Nutzer hat dich am Bildschirm angehalten.*$/, 'You stopped the agent.'],
  [/^Der Nutzer hat diese Aktion abgelehnt( \(.*\))?\..*$/, 'You declined$1.'],
  [/^Der Nutzer hat diese Aktion nicht rechtzeitig.*$/, 'Nobody approved it in time.'],
  [/^Zavi Bolm wurde beendet, während das lief\..*$/, 'Zavi Bolm was closed while it ran.'],
  [/^Zu spät bestätigt.*$/, 'Approved too late, the agent no longer waited.'],
  [/^Das Gerät wurde gerade ausgeschaltet oder gesperrt\./, 'This device was switched off or locked.'],
  [/^Der Bildschirm des .* ist gesperrt.*$/, 'The screen was locked.'],
  [
    /^Auf dem Mac fehlt die Berechtigung „Bildschirmaufnahme“.*$/,
    'macOS doesn’t allow screen recording yet.',
  ],
  [/^Auf dem Mac fehlt die Berechtigung „Bedienungshilfen“.*$/, 'macOS doesn’t allow accessibility yet.'],
  // What failed
  [/ -- (fehlt die Berechtigung|ist der Bildschirm gesperrt) .*$/, '.'],
  [/^Kein Bildschirmbild( verfügbar)?/, 'No picture of the screen'],
  [/^Bildschirm nicht prüfbar/, "The screen couldn't be checked"],
  [/^region liegt außerhalb des Bildschirms/, 'region lies outside the screen'],
  [/ läuft nicht -- .*$/, " isn't running."],
  [/^Element (.*) nicht gefunden in (.*)\. Vorhanden: .*$/, 'No control $1 in $2.'],
  [
    /^Zu lang, um es als Befehl zu prüfen: höchstens (\d+) Zeichen\./,
    'Too long for a command: at most $1 characters.',
  ],
  [/^Was laufen kann, liest der Nutzer vorher ganz\. /, 'What can run has to be read in full first. '],
  [/Für so viel muss der Bildschirm entsperrt sein\.$/, 'The screen was locked.'],
  [/Das hier ist zu lang: auf mehrere Dateien verteilen\.$/, 'This was too long.'],
  [/Ein Dokument läuft nicht als Befehl: .*$/, "A document can't run as a command."],
  [/^Argumente sind zu tief verschachtelt\./, 'Its arguments are nested too deeply.'],
  [/^Ungültiger Pfad$/, 'Invalid path'],
  [/ gibt es nicht\.$/, " doesn't exist."],
  [/ ist keine Datei\.$/, ' is no file.'],
  [/ ist ein Ordner -- .*$/, ' is a folder.'],
  [/ ist leer\.$/, ' is empty.'],
  [/ ist größer als (\d+) MB.*$/, ' is larger than $1 MB.'],
  [/^Hochladen fehlgeschlagen/, 'The upload failed'],
  [/^Dieses Backend unterstützt das Hochladen noch nicht.*$/, "The service doesn't take uploads yet."],
  [/^Nicht angemeldet\./, 'Not signed in.'],
  [/^Das Zeichen (.*) ist nicht erlaubt\./, "The character $1 isn't allowed."],
  [/^(text|path|command|app|label|content) fehlt$/, '$1 is missing'],
  [/: Zahl erwartet$/, ': a number is expected'],
  [/: Pfad eines Ordners erwartet$/, ': the path of a folder is expected'],
  [/: Name einer installierten App erwartet.*$/, ': the name of an installed app is expected'],
  [/: Prozess-ID aus os_window_list erwartet$/, ': a process id is expected'],
  [/Zeitüberschreitung$/, 'timed out'],
  [/Zu viel Ausgabe$/, 'too much output'],
];

/**
 * Applies the patterns in turn, each to what the one before it left, so several can change one
 * text. Without the `g` flag, each replaces its first match at most. `Gesperrt: ` at the start is
 * replaced, not removed, so patterns with `^` don't fit what follows it: a phrase that can stand
 * there needs a pattern without `^` or with `(^|: )`. Captures carry values over: a text that
 * starts with `Zu viele Aktionen (mehr als 30` becomes `Too many actions (more than 30 per
 * minute).` Text that no pattern matches stays German.
 */
export const inEnglish = (text: string): string =>
  PHRASES.reduce((said, [german, english]) => said.replace(german, english), text);

/** What an agent was told, for the person to read. */
export const forPerson = (text: string): string => (surroundings().isEnglish() ? inEnglish(text) : text);
