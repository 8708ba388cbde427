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
    'agentDel.button': 'Agent löschen',
    'agents.activeHintOff':
      'Reagiert auf nichts: Nachrichten und Erwähnungen wecken ihn nicht, Zeitpläne, Mails und Ereignisse starten keinen Lauf. Nach dem Aktivieren bearbeitet er Mails aus der Zwischenzeit, verpasste Zeitplan-Termine holt er nicht nach.',
    'agents.activeHintOn': 'Reagiert auf Nachrichten, Erwähnungen, Zeitpläne, Mails und Ereignisse.',
    'agents.activeOff': 'Deaktiviert',
    'agents.activeOn': 'Aktiv',
    'agents.intro':
      'Alle Agents in diesem Kontext an einem Ort. Ausgeschaltet schläft ein Agent: Er reagiert auf nichts mehr, bis du ihn wieder einschaltest.',
    'agents.more': 'Mehr zu {name}',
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
    'agentDel.button': 'Delete agent',
    'agents.activeHintOff':
      'Reacts to nothing: messages and mentions don’t wake it, schedules, emails and events start no run. Once activated it handles emails that arrived in the meantime, missed schedule times are not caught up.',
    'agents.activeHintOn': 'Reacts to messages, mentions, schedules, emails and events.',
    'agents.activeOff': 'Deactivated',
    'agents.activeOn': 'Active',
    'agents.intro':
      'All agents in this context in one place. A switched-off agent sleeps: it reacts to nothing until you switch it back on.',
    'agents.more': 'More for {name}',
  },
});

declare module '@/lib/texts/catalog' {
  interface Texts extends Keys<typeof texts> {}
}
