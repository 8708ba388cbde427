/*
 * Supplies the German and English wording for the account settings page, from the identity rows
 * and the language picker to data export, workshop download, sign-out and account deletion. The
 * table takes effect by being loaded: profile-page.tsx imports this module without taking a name
 * from it, which runs the defineTexts call once. Components and helpers then ask translate for a
 * text by its key, with values for the placeholders where a text has them. The type declaration at
 * the end derives its keys from the same table, so the wording and the key types have one source.
 */
import { defineTexts, type Keys } from '@/lib/texts/catalog';

/**
 * Both languages hold the same keys, so add, rename or remove a key in both. Names in braces are
 * placeholders and must be spelled the same in each language and in the calling code, though their
 * place in the sentence may differ. For example, openWorkspaceArchive passes ctx, and with
 * "Atelier" the English data.workspaceNone begins: There is no workshop in “Atelier” yet.
 * delete.blockedOrg needs a name and a number n, while delete.blockedOrg1 needs only the name. The
 * handle limits of 2 and 32 characters are plain wording here, so a changed limit in the checking
 * code needs new texts too.
 */
export const texts = defineTexts({
  de: {
    'data.download': 'Herunterladen',

    'data.error': 'Der Export ließ sich nicht anfordern.',

    'data.export': 'Daten exportieren',

    'data.tooMany':
      'Du hast gerade erst einen Export angefordert. Nimm den vorhandenen oder versuch es in ein paar Minuten noch einmal.',

    'data.unavailable': 'Der Datenexport ist auf diesem Server noch nicht verfügbar.',

    'data.workspaceDown': 'Die Werkstatt ist gerade nicht erreichbar. Bitte versuche es später noch einmal.',

    'data.workspaceError': 'Der Download-Link ließ sich nicht erzeugen.',

    'data.workspaceNone':
      'In „{ctx}“ gibt es noch keine Werkstatt und damit keine Dateien zum Herunterladen.',

    'data.workspaceNotMember':
      'Du bist nicht mehr Mitglied dieser Organisation, ihre Werkstatt kannst du nicht mehr herunterladen.',

    'delete.blocked':
      'Du bist alleiniger Besitzer dieser Organisationen. Übertrage den Besitz an jemand anderen oder lösche die Organisation, dann kannst du dein Konto löschen.',

    'delete.blockedOrg': '{name} · {n} Mitglieder',

    'delete.blockedOrg1': '{name}',

    'delete.checkFailed': 'Die Prüfung ist fehlgeschlagen. Bitte versuche es noch einmal.',

    'delete.done': 'Dein Konto wurde gelöscht.',

    'delete.err.confirm_mismatch': 'Die eingetippte Adresse passt nicht zu deinem Konto.',

    'delete.err.other': 'Das Konto ließ sich nicht löschen. Es wurde nichts gelöscht.',

    'delete.err.unconfirmed':
      'Wir konnten nicht bestätigen, dass dein Konto gelöscht ist. Prüfe die Verbindung und versuche es noch einmal.',
    'delete.err.sole_owner': 'Du bist noch alleiniger Besitzer einer Organisation mit weiteren Mitgliedern.',

    'dict.autoSend': 'Nach dem Diktieren direkt senden',

    'gender.diverse': 'Divers',
    'gender.female': 'Weiblich',
    'gender.field': 'Anrede',
    'gender.male': 'Männlich',
    'gender.none': 'Keine Angabe',

    'handle.agentClash': '„@{handle}“ heißt schon einer deiner Agents.',
    'handle.chars': 'Nur Kleinbuchstaben a–z, Ziffern und „-“, nicht am Anfang oder Ende.',
    'handle.field': 'Handle',
    'handle.none': 'Wird beim ersten Chat vergeben.',
    'handle.placeholder': 'nora',
    'handle.tooLong': 'Höchstens 32 Zeichen.',
    'handle.tooShort': 'Mindestens 2 Zeichen.',

    'me.title': 'Wie dich Agents nennen',

    's1.acc.autoSendHint': 'Sonst bleibt der Text zum Bearbeiten im Feld. Gilt nur auf diesem Gerät.',
    's1.acc.blockedMembers': 'Zu den Mitgliedern',
    's1.acc.blockedTitle': 'Erst Organisationen übergeben',
    's1.acc.callYou': 'Wie dich Agents nennen',
    's1.acc.callYouSub': 'Dein Handle und deine Anrede.',
    's1.acc.data': 'Deine Daten',
    's1.acc.delete': 'Konto löschen …',
    's1.acc.deleteChecking': 'Prüft, was gelöscht wird …',
    's1.acc.deleteConfirm': 'Konto endgültig löschen',
    's1.acc.deleteExport': 'Erst meine Daten exportieren',
    's1.acc.deleteLead':
      'Dein Konto, deine persönlichen Agents und alles darin werden endgültig gelöscht, auf allen Geräten und auf dem Server.',
    's1.acc.deleteSolo': 'Mit gelöscht werden {names}, dort bist nur du.',
    's1.acc.deleteTitle': 'Konto löschen?',
    's1.acc.email': 'E-Mail',
    's1.acc.emailHint': 'Damit meldest du dich an.',
    's1.acc.exportAgain': 'Erneut anfordern',
    's1.acc.exportFailed': 'Export fehlgeschlagen',
    's1.acc.exportFailedSub': 'Bitte fordere ihn noch einmal an.',
    's1.acc.exportPending': 'Export wird vorbereitet …',
    's1.acc.exportPendingSub': 'Ein paar Minuten. Der Link kommt auch per Mail.',
    's1.acc.exportReady': 'Export ist fertig',
    's1.acc.exportReadySub': '{size} · gilt bis {date}',
    's1.acc.exportStarted': 'Export angefordert. Der Link kommt auch per Mail.',
    's1.acc.genderHint': 'Ohne Angabe formulieren sie neutral.',
    's1.acc.handleHint': '@{handle} in Chats · a–z, 0–9 und „-“',
    's1.acc.logout': 'Abmelden …',
    's1.acc.logoutText': 'Deine Agents arbeiten weiter. Danach meldest du dich hier neu an.',
    's1.acc.logoutTitle': 'Auf diesem Gerät abmelden?',
    's1.acc.more': 'Mehr zum Konto',
    's1.acc.name': 'Name',
    's1.acc.nameHint': 'So sehen dich andere.',
    's1.acc.photo': 'Bild',
    's1.acc.photoInitials': 'Deine Initialen',
    's1.acc.photoOwn': 'Dein Profilbild',
    's1.acc.sub': 'Wer du bist und wie Bolm mit dir spricht.',
    's1.acc.voice': 'Sprache und Stimme',
    's1.acc.voiceLang': 'Gesprochene Sprache',
    's1.acc.voiceLangHint': 'In ihr erkennt Bolm, was du sagst, und die Agents lesen ihre Antworten vor.',
    's1.acc.voiceLangNone': 'Sprache wählen',
    's1.acc.workspace': 'Werkstatt herunterladen',
    's1.lang.none': 'Keine Sprache gefunden.',
    's1.lang.search': 'Sprache suchen',

    'voiceChat.language': 'Sprache',
    'voiceChat.settingsTitle': 'Sprachmodus',
  },
  en: {
    'data.download': 'Download',

    'data.error': 'The export could not be requested.',

    'data.export': 'Export data',

    'data.tooMany': 'You just requested an export. Use the existing one or try again in a few minutes.',

    'data.unavailable': 'Data export is not available on this server yet.',

    'data.workspaceDown': 'The workshop can’t be reached right now. Please try again later.',

    'data.workspaceError': 'The download link could not be created.',

    'data.workspaceNone': 'There is no workshop in “{ctx}” yet, so there are no files to download.',

    'data.workspaceNotMember':
      'You are no longer a member of this organisation, you can’t download its workshop anymore.',

    'delete.blocked':
      'You are the only owner of these organisations. Transfer ownership to someone else or delete the organisation, then you can delete your account.',

    'delete.blockedOrg': '{name} · {n} members',

    'delete.blockedOrg1': '{name}',

    'delete.checkFailed': 'The check failed. Please try again.',

    'delete.done': 'Your account has been deleted.',

    'delete.err.confirm_mismatch': 'The address you typed doesn’t match your account.',

    'delete.err.other': 'Your account couldn’t be deleted. Nothing was deleted.',

    'delete.err.unconfirmed':
      'We couldn’t confirm that your account was deleted. Check your connection and try again.',
    'delete.err.sole_owner': 'You are still the only owner of an organisation with other members.',

    'dict.autoSend': 'Send right after dictating',

    'gender.diverse': 'Non-binary',
    'gender.female': 'Female',
    'gender.field': 'Form of address',
    'gender.male': 'Male',
    'gender.none': 'Not specified',

    'handle.agentClash': '“@{handle}” is already one of your agents.',
    'handle.chars': 'Only lowercase a–z, digits and “-”, not at the start or end.',
    'handle.field': 'Handle',
    'handle.none': 'Assigned on your first chat.',
    'handle.placeholder': 'nora',
    'handle.tooLong': 'At most 32 characters.',
    'handle.tooShort': 'At least 2 characters.',

    'me.title': 'How agents address you',

    's1.acc.autoSendHint': 'Otherwise the text stays in the field for editing. Only on this device.',
    's1.acc.blockedMembers': 'Go to members',
    's1.acc.blockedTitle': 'Hand over organisations first',
    's1.acc.callYou': 'What agents call you',
    's1.acc.callYouSub': 'Your handle and form of address.',
    's1.acc.data': 'Your data',
    's1.acc.delete': 'Delete account …',
    's1.acc.deleteChecking': 'Checking what will be deleted …',
    's1.acc.deleteConfirm': 'Delete account for good',
    's1.acc.deleteExport': 'Export my data first',
    's1.acc.deleteLead':
      'Your account, your personal agents and everything in them are deleted for good, on all devices and on the server.',
    's1.acc.deleteSolo': '{names} will be deleted too, only you are in them.',
    's1.acc.deleteTitle': 'Delete account?',
    's1.acc.email': 'Email',
    's1.acc.emailHint': 'You sign in with it.',
    's1.acc.exportAgain': 'Request again',
    's1.acc.exportFailed': 'Export failed',
    's1.acc.exportFailedSub': 'Please request it again.',
    's1.acc.exportPending': 'Preparing your export …',
    's1.acc.exportPendingSub': 'A few minutes. The link also arrives by email.',
    's1.acc.exportReady': 'Your export is ready',
    's1.acc.exportReadySub': '{size} · valid until {date}',
    's1.acc.exportStarted': 'Export requested. The link also arrives by email.',
    's1.acc.genderHint': 'Without it they use neutral wording.',
    's1.acc.handleHint': '@{handle} in chats · a–z, 0–9 and “-”',
    's1.acc.logout': 'Sign out …',
    's1.acc.logoutText': 'Your agents keep working. You sign in here again afterwards.',
    's1.acc.logoutTitle': 'Sign out on this device?',
    's1.acc.more': 'More for your account',
    's1.acc.name': 'Name',
    's1.acc.nameHint': 'This is how others see you.',
    's1.acc.photo': 'Picture',
    's1.acc.photoInitials': 'Your initials',
    's1.acc.photoOwn': 'Your profile picture',
    's1.acc.sub': 'Who you are and how Bolm talks with you.',
    's1.acc.voice': 'Language and voice',
    's1.acc.voiceLang': 'Spoken language',
    's1.acc.voiceLangHint': 'Bolm understands you in it, and agents read their replies aloud.',
    's1.acc.voiceLangNone': 'Choose a language',
    's1.acc.workspace': 'Download workshop',
    's1.lang.none': 'No language found.',
    's1.lang.search': 'Search languages',

    'voiceChat.language': 'Language',
    'voiceChat.settingsTitle': 'Voice mode',
  },
});

/**
 * This file has its own import and export, so the block extends the existing catalog module
 * instead of declaring a new one. The path must lead to the same module as the import at the top.
 * Nothing of it remains at run time: it makes the keys known to the type checker, but the texts
 * themselves still depend on this module being imported somewhere.
 */
declare module '@/lib/texts/catalog' {
  // Declarations of an interface with the same name merge, so this adds to Texts and leaves keys
  // from other declarations in place; a type alias could not do that. The body is empty because
  // all members come from the extends clause. Since they are derived from typeof texts, a new
  // entry in the table needs no second list, and a removed entry also disappears from the type.
  interface Texts extends Keys<typeof texts> {}
}
