import { defineTexts, type Keys } from '@/lib/texts/catalog';

export const texts = defineTexts({
  de: {
    'ac.backEsc': 'Zurück (Esc)',
    'ac.keys.copy': 'Öffentlichen Schlüssel kopieren',
    'ac.keys.made': 'Erzeugt am {when}',
    'ac.keys.more': 'Mehr zum Schlüssel',
    'ac.keys.noRegs': 'Noch nirgends hinterlegt.',
    'ac.keys.note': 'Der private Schlüssel bleibt auf dem Server; {name} nutzt ihn nur in der Werkstatt.',
    'ac.keys.regMore': 'Mehr zu {what}',
    'ac.keys.removed': 'Entfernt',
    'ac.keys.rotate': 'Neu erzeugen …',
    'ac.keys.rotateTitle': 'Schlüssel neu erzeugen?',
    'ac.mail.more': 'Weiteres Postfach',
    'ac.mail.none': '{name} hat noch kein Postfach.',
    'ac.mail.remove': 'Postfach entfernen',
    'ac.mail.removeConfirm': 'Entfernen',
    'ac.mail.removed': 'Postfach entfernt',
    'ac.mail.removeText':
      '{name} liest und schreibt dann keine Mails mehr über dieses Postfach. Die Mails selbst bleiben beim Anbieter.',
    'ac.mail.removeTitle': '{address} entfernen?',
    'ac.mail.setup': 'Postfach einrichten',
    'ac.undone': 'Zurückgesetzt',
  },
  en: {
    'ac.backEsc': 'Back (Esc)',
    'ac.keys.copy': 'Copy public key',
    'ac.keys.made': 'Created {when}',
    'ac.keys.more': 'More for the key',
    'ac.keys.noRegs': 'Not added anywhere yet.',
    'ac.keys.note': 'The private key stays on the server; {name} only uses it in the workshop.',
    'ac.keys.regMore': 'More for {what}',
    'ac.keys.removed': 'Removed',
    'ac.keys.rotate': 'Regenerate …',
    'ac.keys.rotateTitle': 'Regenerate key?',
    'ac.mail.more': 'Another mailbox',
    'ac.mail.none': '{name} has no mailbox yet.',
    'ac.mail.remove': 'Remove mailbox',
    'ac.mail.removeConfirm': 'Remove',
    'ac.mail.removed': 'Mailbox removed',
    'ac.mail.removeText':
      '{name} then no longer reads or writes mail through this mailbox. The mail itself stays with the provider.',
    'ac.mail.removeTitle': 'Remove {address}?',
    'ac.mail.setup': 'Set up mailbox',
    'ac.undone': 'Undone',
  },
});

declare module '@/lib/texts/catalog' {
  interface Texts extends Keys<typeof texts> {}
}
