/*
 * Supplies the German and English wording of a short privacy setup: three yes-or-no questions, a
 * summary of what will be set, and messages for success and failure. The object passed to
 * defineTexts holds both languages under the same flat keys, and the declaration at the end adds
 * those keys to the catalog's Texts interface, so the type follows the object. Some texts carry
 * slots in braces, such as {error}, {n} and {list}, for the caller to fill. No state is kept here,
 * and which summary text appears is decided where the texts are used.
 */
import { defineTexts, type Keys } from '@/lib/texts/catalog';

/**
 * Keep the two language blocks in step: a key belongs in both, with the same slots, because a slot
 * renamed in one language no longer matches the value passed for it. The number of questions is
 * part of the wording: for n = 2 the English step reads "Question 2 of 3", and hintText says three
 * as well, so a fourth question means changing these texts too. The hints of q1 to q3 promise what
 * a yes switches on, so they have to change together with the settings behind the answers.
 */
export const texts = defineTexts({
  de: {
    'privacy.wizard.apply': 'Übernehmen',
    'privacy.wizard.back': 'Zurück',
    'privacy.wizard.consent':
      'Die automatische Erkennung braucht deine Zustimmung zu den AGB (Ziffer 7). Der Dialog dazu öffnet sich beim Übernehmen.',
    'privacy.wizard.done': 'Datenschutz eingerichtet',
    'privacy.wizard.failed': 'Nicht vollständig übernommen: {error}',
    'privacy.wizard.hintText': 'Drei kurze Fragen, dann ist alles eingerichtet.',
    'privacy.wizard.hintTitle': 'Datenschutz ist noch nicht eingerichtet',
    'privacy.wizard.later': 'Alles bleibt danach einzeln änderbar.',
    'privacy.wizard.next': 'Weiter',
    'privacy.wizard.no': 'Nein',
    'privacy.wizard.off': 'aus',
    'privacy.wizard.on': 'an',
    'privacy.wizard.open': 'Einrichten in 1 Minute',
    'privacy.wizard.q1': 'Arbeitet ihr mit Daten von Kunden oder anderen Personen?',
    'privacy.wizard.q1Hint':
      'Zum Beispiel Mails, Tickets, Kontakte oder Bestellungen. Dann ersetzt Zavi Namen und Kontaktdaten durch Platzhalter, bevor etwas zur KI geht.',
    'privacy.wizard.q2': 'Kommen besonders heikle Daten vor: Gesundheit, Finanzen oder Personal?',
    'privacy.wizard.q2Hint':
      'Dann erkennt Zavi zusätzlich Gesundheitsangaben, Kontonummern, Ausweisnummern und Geburtsdaten.',
    'privacy.wizard.q3': 'Zeigen Bildschirmfotos oder Dokumente oft Kundendaten?',
    'privacy.wizard.q3Hint':
      'Dann prüft Zavi auch Bilder und PDFs, die Zavi, Claude Code und Codex zu sehen bekommen.',
    'privacy.wizard.step': 'Frage {n} von 3',
    'privacy.wizard.sumAuto': 'Automatische Erkennung',
    'privacy.wizard.sumAutoMissing':
      'Automatische Erkennung gibt es auf diesem Server nicht. Zavi ersetzt dann nur eure Begriffe.',
    'privacy.wizard.sumCategories': 'Zusätzlich erkannt: {list}',
    'privacy.wizard.sumImages': 'Bilder und PDFs',
    'privacy.wizard.sumMain': 'Pseudonymisierung',
    'privacy.wizard.summary': 'So wird es eingestellt',
    'privacy.wizard.sumModulesNone': 'In der Organisation ist noch kein Modul aktiv.',
    'privacy.wizard.sumModulesOff': 'Module aus: {list}',
    'privacy.wizard.sumModulesOn': 'Module an: {list}',
    'privacy.wizard.sumModulesSame': 'Module bleiben, wie sie sind.',
    'privacy.wizard.sumTerms': 'Neue Begriffe: {list}',
    'privacy.wizard.title': 'Datenschutz einrichten',
    'privacy.wizard.yes': 'Ja',
  },
  en: {
    'privacy.wizard.apply': 'Apply',
    'privacy.wizard.back': 'Back',
    'privacy.wizard.consent':
      'Automatic detection needs your consent to the terms (section 7). The dialog for it opens when you apply.',
    'privacy.wizard.done': 'Privacy set up',
    'privacy.wizard.failed': 'Not fully applied: {error}',
    'privacy.wizard.hintText': 'Answer three short questions and everything is set up.',
    'privacy.wizard.hintTitle': 'Privacy isn’t set up yet',
    'privacy.wizard.later': 'Everything stays adjustable one by one afterwards.',
    'privacy.wizard.next': 'Next',
    'privacy.wizard.no': 'No',
    'privacy.wizard.off': 'off',
    'privacy.wizard.on': 'on',
    'privacy.wizard.open': 'Set up in 1 minute',
    'privacy.wizard.q1': 'Do you work with data about customers or other people?',
    'privacy.wizard.q1Hint':
      'For example emails, tickets, contacts or orders. Zavi then replaces names and contact details with placeholders before anything goes to the AI.',
    'privacy.wizard.q2': 'Is there particularly sensitive data: health, finance or HR?',
    'privacy.wizard.q2Hint':
      'Zavi then also detects health information, account numbers, ID numbers and dates of birth.',
    'privacy.wizard.q3': 'Do screenshots or documents often show customer data?',
    'privacy.wizard.q3Hint':
      'Zavi then also checks images and PDFs that Zavi, Claude Code and Codex get to see.',
    'privacy.wizard.step': 'Question {n} of 3',
    'privacy.wizard.sumAuto': 'Automatic detection',
    'privacy.wizard.sumAutoMissing':
      'Automatic detection isn’t available on this server. Zavi then only replaces your terms.',
    'privacy.wizard.sumCategories': 'Also detected: {list}',
    'privacy.wizard.sumImages': 'Images and PDFs',
    'privacy.wizard.sumMain': 'Pseudonymization',
    'privacy.wizard.summary': 'This is what will be set',
    'privacy.wizard.sumModulesNone': 'No module is active in the organization yet.',
    'privacy.wizard.sumModulesOff': 'Modules off: {list}',
    'privacy.wizard.sumModulesOn': 'Modules on: {list}',
    'privacy.wizard.sumModulesSame': 'Modules stay as they are.',
    'privacy.wizard.sumTerms': 'New terms: {list}',
    'privacy.wizard.title': 'Set up privacy',
    'privacy.wizard.yes': 'Yes',
  },
});

/**
 * The imports above make this file a module, so TypeScript merges this block into the existing
 * catalog module instead of declaring a new one. The path must name that same module, or the keys
 * would not reach its Texts interface.
 */
declare module '@/lib/texts/catalog' {
  // The keys are derived from the object itself, so adding or renaming one above changes Texts
  // without a second list to maintain. The body is empty because the members come from the
  // extended type.
  interface Texts extends Keys<typeof texts> {}
}
