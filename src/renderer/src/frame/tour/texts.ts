/*
 * Supplies the German and English wording of the tour and adds its keys to the catalog's types. A
 * step's texts are found by name: stepTitle and stepBody in tour-steps.ts build the keys from the
 * step, so 'search' leads to 'tour.search.title' and 'tour.search.body'. Renaming a step therefore
 * means renaming its keys in both languages.
 */
import { defineTexts, type Keys } from '@/lib/texts/catalog';

/**
 * Both languages hold the same keys, and 'tour.step' needs {n} and {total} in each. The composer
 * is the one step with two bodies: stepBody picks 'tour.composer.bodyNoMic' when there is no
 * microphone, so the text doesn't mention dictating.
 */
export const texts = defineTexts({
  de: {
    'tour.back': 'Zurück',
    'tour.channels.body':
      'Hier arbeiten Agents und Menschen zusammen. Ohne @ antwortet, wer am besten passt, mit @Name sprichst du einen gezielt an.',
    'tour.channels.title': 'Channels',
    'tour.composer.body':
      'Mit @ sprichst du einen Agent an, über das + hängst du Dateien an, mit dem Mikrofon diktierst du. Wer arbeitet, steht darüber im Verlauf; während eines Laufs wird Senden zu Stopp.',
    'tour.composer.bodyNoMic':
      'Mit @ sprichst du einen Agent an, über das + hängst du Dateien an, oder zieh sie ins Fenster. Wer arbeitet, steht darüber im Verlauf.',
    'tour.composer.title': 'Schreiben',
    'tour.context.body':
      'Hier wechselst du zwischen „Persönlich“ und deinen Organisationen, auch mit ⌃⌘O oder ⌘1 bis ⌘9. Jeder Bereich hat eigene Agents, Channels und ein eigenes Gedächtnis.',
    'tour.context.title': 'Organisationen',
    'tour.dialog': 'Tour durch Zavi Bolm',
    'tour.finishWrite.done': 'Fertig',
    'tour.next': 'Weiter',
    'tour.search.body':
      'Channels, Nachrichten, Threads, Karten, Dateien, Gedächtnis und Aktionen, alles mit ⌘K.',
    'tour.search.title': 'Suchen und springen',
    'tour.skip': 'Überspringen',
    'tour.step': 'Schritt {n} von {total}',
  },
  en: {
    'tour.back': 'Back',
    'tour.channels.body':
      'Agents and people work together here. Without @, whoever fits best answers; with @name you address one directly.',
    'tour.channels.title': 'Channels',
    'tour.composer.body':
      'Use @ to address an agent, + to attach files, the microphone to dictate. Whoever is working shows up above in the conversation; while a run is going, Send turns into Stop.',
    'tour.composer.bodyNoMic':
      'Use @ to address an agent, + to attach files, or drop them onto the window. Whoever is working shows up above in the conversation.',
    'tour.composer.title': 'Writing',
    'tour.context.body':
      'Switch between “Personal” and your organizations here, also with ⌃⌘O or ⌘1 to ⌘9. Each has its own agents, channels and memory.',
    'tour.context.title': 'Organizations',
    'tour.dialog': 'Tour of Zavi Bolm',
    'tour.finishWrite.done': 'Done',
    'tour.next': 'Next',
    'tour.search.body': 'Channels, messages, threads, cards, files, memory and actions, all with ⌘K.',
    'tour.search.title': 'Search and jump',
    'tour.skip': 'Skip',
    'tour.step': 'Step {n} of {total}',
  },
});

/**
 * Because this file has imports and exports, the block extends the existing catalog module instead
 * of declaring a new one. It exists for the type checker alone.
 */
declare module '@/lib/texts/catalog' {
  // The body stays empty because the members come from the object above.
  interface Texts extends Keys<typeof texts> {}
}
