/*
 * Holds the German and English wording for the island's settings and for push-to-talk, and
 * registers it with the shared text catalog. Components look a text up by key through `translate`;
 * the hook for the talk settings, for example, uses `island.set.title` as the name of its section
 * in the save bar. The block at the end passes the same keys on to the type checker.
 */
import { defineTexts, type Keys } from '@/lib/texts/catalog';

/**
 * Both languages have the same keys and the same placeholders, so add, rename or remove an entry
 * in both. `{device}` occurs in the intro and in the text on the stop key, `{os}` in the one on
 * notifications. They must stay as written in each language, because callers fill them in by name.
 * `notch` is a place only on the Mac and `corner` only on Windows, while `top` exists on both and
 * therefore has one subtitle per system.
 */
export const texts = defineTexts({
  de: {
    'island.set.allow': 'Erlauben',
    'island.set.corner': 'Über der Taskleiste',
    'island.set.cornerSub': 'Unten rechts, beim Infobereich',
    'island.set.done': '„Fertig“',
    'island.set.doneSub': 'Wenn ein Agent dir etwas schickt.',
    'island.set.edge': 'Am Rand',
    'island.set.edgeSub': 'Lasche wie bisher',
    'island.set.intro':
      'Die Insel zeigt deine Agents oben an der Notch: wer arbeitet, wer auf dich wartet, die Sprechtaste und wenn ein Agent deinen {device} bedient. Nur du siehst sie, auch nicht in Aufnahmen und Bildschirmfotos.',
    'island.set.key': 'Taste',
    'island.set.monitor': 'Eingabeüberwachung',
    'island.set.notch': 'An der Notch',
    'island.set.notchSub': 'Sonst oben mittig',
    'island.set.notes': 'Benachrichtigungen',
    'island.set.notesOn': 'Als Insel-Meldung statt Systembanner',
    'island.set.notesOnSub':
      'Wenn Zavi Bolm im Hintergrund ist: kurz an der Insel, dann wieder klein. Aus: Mitteilungen von {os}.',
    'island.set.off': 'Aus',
    'island.set.offSub': 'Nur beim Bedienen und Sprechen',
    'island.set.place': 'Ort',
    'island.set.stopKey': 'Anhalten beim Bedienen',
    'island.set.stopKeyOff': 'Aus (nur der Knopf an der Insel)',
    'island.set.stopKeySub':
      'Solange ein Agent deinen {device} bedient, hält dieses Kürzel alle an. Esc bleibt frei für deine Apps.',
    'island.set.talk': 'Sprechtaste',
    'island.set.targetSub':
      'Automatisch wählt passend zum Gesagten. Nennst du einen Namen, geht es an diesen Agent.',
    'island.set.title': 'Insel',
    'island.set.top': 'Oben mittig',
    'island.set.topSubMac': 'Unter der Menüleiste',
    'island.set.topSubWin': 'Über der Arbeitsfläche',
    'island.set.wait': '„Wartet auf dich“',
    'island.set.waitSub': 'Rückfragen der Agents.',
    'talk.answer': 'Antwort',
    'talk.answerShow': 'Nur zeigen',
    'talk.answerSpeak': 'Vorlesen und zeigen',
    'talk.key': 'Sprechtaste',
    'talk.modeToggle':
      'Ohne „Eingabeüberwachung“ hört Bolm keine gehaltene Taste. Bis dahin startest und sendest du mit ⌘⇧Leertaste bzw. Strg+Umschalt+Leertaste.',
    'talk.target': 'Sprechen mit',
    'talk.targetAuto': 'Automatisch',
  },
  en: {
    'island.set.allow': 'Allow',
    'island.set.corner': 'Above the taskbar',
    'island.set.cornerSub': 'Bottom right, by the tray',
    'island.set.done': '“Done”',
    'island.set.doneSub': 'When an agent sends you something.',
    'island.set.edge': 'At the edge',
    'island.set.edgeSub': 'Tab like before',
    'island.set.intro':
      'The island shows your agents at the top by the notch: who is working, who is waiting for you, push to talk and when an agent is using your {device}. Only you see it, it never shows up in recordings or screenshots.',
    'island.set.key': 'Key',
    'island.set.monitor': 'Input Monitoring',
    'island.set.notch': 'At the notch',
    'island.set.notchSub': 'Otherwise top center',
    'island.set.notes': 'Notifications',
    'island.set.notesOn': 'As island alerts instead of system banners',
    'island.set.notesOnSub':
      'While Zavi Bolm is in the background: briefly at the island, then small again. Off: {os} notifications.',
    'island.set.off': 'Off',
    'island.set.offSub': 'Only while controlling and talking',
    'island.set.place': 'Position',
    'island.set.stopKey': 'Stop while controlling',
    'island.set.stopKeyOff': 'Off (only the button on the island)',
    'island.set.stopKeySub':
      'While an agent is using your {device}, this shortcut stops all of them. Esc stays free for your apps.',
    'island.set.talk': 'Push to talk',
    'island.set.targetSub': 'Automatic picks who fits what you say. Say a name and it goes to that agent.',
    'island.set.title': 'Island',
    'island.set.top': 'Top center',
    'island.set.topSubMac': 'Below the menu bar',
    'island.set.topSubWin': 'Above your desktop',
    'island.set.wait': '“Waiting for you”',
    'island.set.waitSub': 'Questions from your agents.',
    'talk.answer': 'Answer',
    'talk.answerShow': 'Show only',
    'talk.answerSpeak': 'Read aloud and show',
    'talk.key': 'Push-to-talk key',
    'talk.modeToggle':
      'Without “Input Monitoring” Bolm can’t hear a held key. Until then, start and send with ⌘⇧Space or Ctrl+Shift+Space.',
    'talk.target': 'Talk to',
    'talk.targetAuto': 'Automatic',
  },
});

/**
 * Because this file has an import, this block extends the existing catalog module instead of
 * declaring a new one. The path must be the one that the import above uses. It affects types only:
 * the texts themselves are registered when `defineTexts` runs, so some module has to import this
 * file.
 */
declare module '@/lib/texts/catalog' {
  // The empty body is enough, since the keys come from `extends`. It has to be an interface,
  // because declarations of the same interface merge, and so each file of texts can contribute its
  // own keys. A type alias could not be declared twice.
  interface Texts extends Keys<typeof texts> {}
}
