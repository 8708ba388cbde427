/*
 * Pairs each key with its German and English wording, in that order, and derives the key type and
 * the lookup function from this one table. A caller turns a locale into a language with
 * `overlayLang`, then passes that language and a key to `overlayText`. Words in braces, such as
 * `{target}` or `{n}`, are placeholders, so both wordings of a pair need the same ones. Several
 * steps have two entries, a general one and one that names its target: `keys` and `keysTarget`,
 * for example.
 */
import { type BothLanguages, type Lang, langOf, textsOf } from '@shared/both-languages';

/**
 * Texts of the capsule, the island and the stage, in German and English. Small windows include both languages because
 * they learn theirs only from their first state.
 */
const texts = {
  'overlay.step.screenshot': ['liest den Bildschirm', 'is reading the screen'],
  'overlay.step.windows': ['schaut, welche Fenster offen sind', 'is checking which windows are open'],
  'overlay.step.focused': ['schaut, welches Fenster vorne ist', 'is checking which window is in front'],
  'overlay.step.scan': ['liest die Bedienelemente', 'is reading the controls'],
  'overlay.step.scanApp': ['liest die Bedienelemente von {target}', 'is reading the controls of {target}'],
  'overlay.step.system': ['schaut auf die Systemdaten', 'is looking at the system info'],
  'overlay.step.move': ['bewegt die Maus', 'is moving the mouse'],
  'overlay.step.click': ['klickt', 'is clicking'],
  'overlay.step.clickLabel': ['klickt auf „{target}“', 'is clicking “{target}”'],
  'overlay.step.scroll': ['scrollt', 'is scrolling'],
  'overlay.step.type': ['tippt …', 'is typing …'],
  'overlay.step.keys': ['drückt Tasten', 'is pressing keys'],
  'overlay.step.keysTarget': ['drückt {target}', 'is pressing {target}'],
  'overlay.step.launch': ['öffnet eine App', 'is opening an app'],
  'overlay.step.launchTarget': ['öffnet {target}', 'is opening {target}'],
  'overlay.step.focus': ['holt ein Fenster nach vorne', 'is bringing a window to the front'],
  'overlay.step.clipboardRead': ['liest die Zwischenablage', 'is reading the clipboard'],
  'overlay.step.clipboardWrite': ['schreibt in die Zwischenablage', 'is writing to the clipboard'],
  'overlay.step.listFiles': ['schaut in einen Ordner', 'is looking into a folder'],
  'overlay.step.listFilesTarget': ['schaut in „{target}“', 'is looking into “{target}”'],
  'overlay.step.readFile': ['liest eine Datei', 'is reading a file'],
  'overlay.step.readFileTarget': ['liest „{target}“', 'is reading “{target}”'],
  'overlay.step.writeFile': ['schreibt eine Datei', 'is writing a file'],
  'overlay.step.writeFileTarget': ['schreibt „{target}“', 'is writing “{target}”'],
  'overlay.step.deleteFile': ['legt eine Datei in den Papierkorb', 'is moving a file to the Trash'],
  'overlay.step.deleteFileTarget': ['legt „{target}“ in den Papierkorb', 'is moving “{target}” to the Trash'],
  'overlay.step.uploadFile': ['holt eine Datei in die Werkstatt', 'is copying a file into its workshop'],
  'overlay.step.uploadFileTarget': [
    'holt „{target}“ in die Werkstatt',
    'is copying “{target}” into its workshop',
  ],
  'overlay.step.command': ['führt einen Befehl aus', 'is running a command'],
  'overlay.step.approval': ['wartet auf deine Freigabe', 'is waiting for your approval'],
  'overlay.step.show': ['zeigt dir etwas', 'is showing you something'],
  'overlay.step.ask': ['fragt dich etwas', 'is asking you something'],
  'overlay.step.other': ['arbeitet …', 'is working …'],
  'overlay.status': ['{name} steuert gerade deinen {device}', '{name} is controlling your {device}'],
  'overlay.statusMany': [
    '{count} Agents steuern gerade deinen {device}',
    '{count} agents are controlling your {device}',
  ],
  'overlay.many': ['{count} Agents arbeiten', '{count} agents working'],
  'overlay.stop': ['{name} anhalten', 'Stop {name}'],
  'overlay.minimize': ['Verkleinern', 'Minimize'],
  'overlay.expand': ['Aufklappen', 'Expand'],
  'overlay.home': ['Zurück an die Insel', 'Back to the island'],
  'overlay.showAll': ['Alle zeigen', 'Show all'],
  'overlay.showLess': ['Weniger zeigen', 'Show less'],
  'overlay.meta': ['Schritt {n} · {time}', 'Step {n} · {time}'],
  'overlay.stopping': ['hält an …', 'stopping …'],
  'overlay.stopped': ['angehalten', 'stopped'],
  'overlay.stopFailed': ['anhalten ging nicht', 'couldn’t stop'],
  'overlay.done': ['fertig', 'done'],
  'overlay.hideHints': ['Hinweise ausblenden', 'Hide hints'],
  'overlay.voiceName': ['Zavi', 'Zavi'],
  'overlay.voiceThinking': ['denkt nach …', 'is thinking …'],
  'overlay.voiceAnswer': ['antwortet', 'is answering'],
  'overlay.voiceStop': ['Vorlesen beenden', 'Stop reading aloud'],
  'overlay.more': ['Mehr', 'More'],
  'overlay.less': ['Weniger', 'Less'],
  'onscreen.dismiss': ['Schließen', 'Close'],
  'onscreen.asks': ['{name} fragt', '{name} asks'],
  'onscreen.remaining': ['Noch {time}', '{time} left'],
} as const satisfies Record<string, BothLanguages>;

/**
 * The union of the table's keys. `as const satisfies` checks that each entry is a pair of texts
 * and still keeps the literal keys. If the table were annotated as `Record<string, BothLanguages>`
 * instead, this type would widen to `string`, and a misspelled key would pass as an `OverlayText`.
 */
export type OverlayText = keyof typeof texts;
/**
 * An alias and not a type of its own, so values of `Lang` and `OverlayLang` are interchangeable.
 */
export type OverlayLang = Lang;

/**
 * The same function as `langOf`, not a wrapper around it. `viewOf` calls it with the locale of the
 * state it is given, so a state with another locale changes the language.
 */
export const overlayLang = langOf;
/**
 * Binds the table once, when the module loads, so callers pass only the language and the key:
 * `overlay.more` gives “Mehr” in German and “More” in English.
 */
export const overlayText = textsOf(texts);
