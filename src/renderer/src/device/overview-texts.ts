/*
 * Holds the German and English wording for the summary of what agents may do on this computer, and
 * adds its keys to the type of the shared catalog. The summary puts some keys together at run
 * time, from the access level or from the name of a fact, so a search for the full key finds no
 * use of them. Both languages carry the same set of keys.
 */
import { defineTexts, type Keys } from '@/lib/texts/catalog';

export const texts = defineTexts({
  de: {
    'dev.can': 'Was Agents können',
    'dev.canSub':
      'Den Bildschirm sehen, klicken und tippen, mit Apps, Dateien und Befehlen arbeiten. Nur die Agents, denen du es erlaubst.',
    'dev.cannot': 'Was immer gesperrt bleibt',
    'dev.cannotSub': 'Schlüssel, Passwörter, Browser-Daten und die Daten von Zavi Bolm, auf jeder Stufe.',
    'dev.now': 'Auf einen Blick',
    'dev.now.autonomous': 'Sie fragen vorher nicht nach.',
    'dev.now.change': 'Einstellen',
    'dev.now.off': 'Kein Agent kommt an diesen Mac',
    'dev.now.off@win': 'Kein Agent kommt an diesen PC',
    'dev.now.offSub': 'Das bleibt so, bis du es einschaltest.',
    'dev.now.on': 'Agents dürfen diesen Mac bedienen',
    'dev.now.on@win': 'Agents dürfen diesen PC bedienen',
    'dev.now.semi-auto': 'Riskantes bestätigst du vorher im Chat.',
    'dev.now.supervised': 'Jede Aktion bestätigst du vorher im Chat.',
    'dev.stop': 'So hältst du sie an',
    'dev.stopSub':
      'Dein Bildschirm zeigt, welcher Agent gerade bedient, mit einem Knopf zum Anhalten. Oder du schaltest den Zugriff hier aus.',
  },
  en: {
    'dev.can': 'What agents can do',
    'dev.canSub':
      'See the screen, click and type, work with apps, files and commands. Only agents you allow.',
    'dev.cannot': 'What always stays blocked',
    'dev.cannotSub': 'Keys, passwords, browser data and Zavi Bolm’s own data, at every level.',
    'dev.now': 'At a glance',
    'dev.now.autonomous': 'They don’t ask first.',
    'dev.now.change': 'Set up',
    'dev.now.off': 'No agent can reach this Mac',
    'dev.now.off@win': 'No agent can reach this PC',
    'dev.now.offSub': 'It stays that way until you turn it on.',
    'dev.now.on': 'Agents may use this Mac',
    'dev.now.on@win': 'Agents may use this PC',
    'dev.now.semi-auto': 'You confirm risky actions in the chat first.',
    'dev.now.supervised': 'You confirm every action in the chat first.',
    'dev.stop': 'How to stop them',
    'dev.stopSub':
      'Your screen shows which agent is in control, with a button to stop it. You can also turn access off here.',
  },
});

declare module '@/lib/texts/catalog' {
  // The body is empty because the members come from the object above, so a new key needs no second
  // entry here.
  interface Texts extends Keys<typeof texts> {}
}
