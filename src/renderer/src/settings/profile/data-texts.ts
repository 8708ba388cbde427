/*
 * Supplies the German and English wording for exporting data, downloading an organisation's
 * workshop and deleting an account, and adds its keys to the catalog's Texts interface.
 */
import { defineTexts, type Keys } from '@/lib/texts/catalog';

/**
 * Both languages need the same keys and slots. The two blockedOrg texts belong together: the
 * deletion dialog uses blockedOrg with {name} and {n} if it has a member count other than zero,
 * and blockedOrg1 with the name alone otherwise. The endings sole_owner and confirm_mismatch equal
 * the service's error codes, but the dialog looks them up in a table of its own, so a new code
 * needs an entry there too. The text of delete.err.other promises that nothing was deleted, so it
 * fits only a deletion that the service has refused.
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
    'delete.err.sole_owner': 'Du bist noch alleiniger Besitzer einer Organisation mit weiteren Mitgliedern.',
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
    'delete.err.sole_owner': 'You are still the only owner of an organisation with other members.',
  },
});

/**
 * Merged into the catalog module by TypeScript and without any effect at runtime. Keys that are
 * added to the object above become part of Texts by themselves.
 */
declare module '@/lib/texts/catalog' {
  interface Texts extends Keys<typeof texts> {}
}
