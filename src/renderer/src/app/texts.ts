/*
 * Defines the German and English texts for the start, the update notices and common buttons and
 * messages. `defineTexts` takes both languages in one object, and the type of its result adds the
 * keys to the catalogue's `Texts` interface. Components then ask for a text by its key and pass
 * the values for its placeholders, as the update banner does with `translate`.
 */
import { defineTexts, type Keys } from '@/lib/texts/catalog';

/**
 * Both languages have the same keys and the same placeholder names, so a key or a placeholder must
 * be added, renamed or removed in both, and a renamed placeholder also where the text is used. For
 * example, `update.d1.size` with `done` as 1 and `total` as 80 gives "1 von 80 MB" in German and
 * "1 of 80 MB" in English. Word order and spacing may differ, as with the space before the percent
 * sign. The tests of the update banner find buttons and messages by their German words, so
 * changing those words also means changing the tests.
 */
export const texts = defineTexts({
  de: {
    'boot.d1.failed': 'Zavi antwortet nicht',
    'boot.d1.label': 'Zavi Bolm startet',
    'boot.d1.offline': 'Keine Verbindung',
    'boot.d1.retry': 'Erneut versuchen',
    'boot.d1.slow': 'Verbindet mit Zavi …',

    cancel: 'Abbrechen',
    close: 'Schließen',

    create: 'Anlegen',
    done: 'Fertig',
    'error.authAction': 'Neu anmelden',
    'error.network': 'Keine Verbindung zum Server.',

    'later.title': 'Noch nicht da',

    loading: 'Lädt …',
    retry: 'Erneut versuchen',
    'runtime.runs': 'Läuft mit {name}',

    save: 'Speichern',
    saved: 'Gespeichert',
    saving: 'Speichert …',
    'send.failed': 'Nachricht nicht gesendet',
    'send.failedShow': 'Ansehen',
    'update.blockedText': 'Aktualisiere Zavi Bolm, um weiterzumachen.',
    'update.blockedTitle': 'Diese Version wird nicht mehr unterstützt',
    'update.d1.failed': 'Update nicht geladen',
    'update.d1.later': 'Später',
    'update.d1.loading': 'Update wird geladen',
    'update.d1.readyText': 'Neustart dauert ein paar Sekunden. Laufende Agents arbeiten in der Cloud weiter.',
    'update.d1.readyTitle': 'Version {version} ist bereit',
    'update.d1.restartFailed':
      'Der Neustart hat nicht geklappt. Versuch es noch einmal oder beende die App, dann wird das Update installiert.',
    'update.d1.restarting': 'Wird aktualisiert …',
    'update.d1.restartingText': 'Zavi Bolm startet gleich neu.',
    'update.d1.retry': 'Erneut',
    'update.d1.size': '{done} von {total} MB',
    'update.downloading': 'Wird geladen … {percent} %',
    'update.failed': 'Das Update ließ sich nicht laden.',
    'update.hintAction': 'Aktualisieren',
    'update.hintText': 'Version {version} ist da.',
    'update.hintTitle': 'Neue Version verfügbar',
    'update.loading': 'Update wird geladen …',
    'update.now': 'Jetzt aktualisieren',
    'update.openDownload': 'Download-Seite öffnen',
    'update.progress': 'Fortschritt des Updates',
    'update.restart': 'Neu starten',
    'update.restarting': 'Neu starten …',
  },
  en: {
    'boot.d1.failed': 'Zavi isn’t responding',
    'boot.d1.label': 'Zavi Bolm is starting',
    'boot.d1.offline': 'No connection',
    'boot.d1.retry': 'Try again',
    'boot.d1.slow': 'Connecting to Zavi …',

    cancel: 'Cancel',
    close: 'Close',

    create: 'Create',
    done: 'Done',
    'error.authAction': 'Sign in again',
    'error.network': 'No connection to the server.',

    'later.title': 'Not here yet',

    loading: 'Loading …',
    retry: 'Try again',
    'runtime.runs': 'Runs on {name}',

    save: 'Save',
    saved: 'Saved',
    saving: 'Saving …',
    'send.failed': 'Message not sent',
    'send.failedShow': 'Show',
    'update.blockedText': 'Update Zavi Bolm to carry on.',
    'update.blockedTitle': 'This version is no longer supported',
    'update.d1.failed': 'Update not downloaded',
    'update.d1.later': 'Later',
    'update.d1.loading': 'Downloading update',
    'update.d1.readyText': 'Restarting takes a few seconds. Running agents keep working in the cloud.',
    'update.d1.readyTitle': 'Version {version} is ready',
    'update.d1.restartFailed':
      'The restart didn’t work. Try again, or quit the app and the update will be installed.',
    'update.d1.restarting': 'Updating …',
    'update.d1.restartingText': 'Zavi Bolm will restart in a moment.',
    'update.d1.retry': 'Retry',
    'update.d1.size': '{done} of {total} MB',
    'update.downloading': 'Downloading … {percent}%',
    'update.failed': 'The update couldn’t be downloaded.',
    'update.hintAction': 'Update',
    'update.hintText': 'Version {version} is available.',
    'update.hintTitle': 'New version available',
    'update.loading': 'Downloading update …',
    'update.now': 'Update now',
    'update.openDownload': 'Open download page',
    'update.progress': 'Update progress',
    'update.restart': 'Restart',
    'update.restarting': 'Restarting …',
  },
});

/**
 * This merges into the existing interface of the catalogue and has no effect at runtime. It works
 * as an addition only because the file has imports and exports and is therefore a module.
 */
declare module '@/lib/texts/catalog' {
  // The body is empty because `extends` brings in the keys from `typeof texts`. A new text above
  // therefore needs no change here. It has to be an interface, since a type alias can't be merged.
  interface Texts extends Keys<typeof texts> {}
}
