/*
 * Registers the German and English wording of the dialog for long approvals, including the toast
 * shown once one has expired.
 */
import { defineTexts, type Keys } from '@/lib/texts/catalog';

/**
 * `{time}` receives minutes and seconds, such as 1:05 for 65 seconds, and `{n}` the number of
 * lines.
 */
export const texts = defineTexts({
  de: {
    'longApproval.allow': 'Erlauben',
    'longApproval.autoDeny': 'Ohne Antwort abgelehnt in {time}',
    'longApproval.deny': 'Ablehnen',
    'longApproval.expired': 'Abgelaufen. Nicht ausgeführt',
    'longApproval.lines': '{n} Zeilen',
    'longApproval.lines1': 'Eine Zeile',
    'longApproval.readOn': 'Weiterlesen',
  },
  en: {
    'longApproval.allow': 'Allow',
    'longApproval.autoDeny': 'Declined automatically in {time}',
    'longApproval.deny': 'Decline',
    'longApproval.expired': 'Expired. Not carried out',
    'longApproval.lines': '{n} lines',
    'longApproval.lines1': 'One line',
    'longApproval.readOn': 'Read on',
  },
});

declare module '@/lib/texts/catalog' {
  interface Texts extends Keys<typeof texts> {}
}
