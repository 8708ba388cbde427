/*
 * Supplies the German and English wording for the openers of several views, thread and message
 * counts, notifications, previews and the errors of setup cards. One call to defineTexts takes
 * both languages as flat tables under the same dotted keys, and the result is exported as `texts`.
 * The type of that result is then fed back into the catalog module, so a key added here also
 * becomes known to the type checker there. Names in braces, such as {n}, {name}, {to} and
 * {subject}, mark the places for values that are only known when a text is shown.
 */
import { defineTexts, type Keys } from '@/lib/texts/catalog';

/**
 * Keep both tables in step: a key and its placeholders belong in `de` and `en` alike, while their
 * position in the sentence may differ. Counts come in pairs: `labels.messages` carries {n}, so 3
 * gives "3 messages", whereas `labels.messages1` has its number written out and takes no value.
 * The `notify.head.*` texts are whole headings around {name}, but `notify.wrote` and the
 * attachment texts lack a subject and only read properly after a name. The endings of the
 * `setupCard.error.*` keys are identifiers in snake case, so rewording a message must leave its
 * key alone.
 */
export const texts = defineTexts({
  de: {
    'arm.open': 'Module',

    'board.open': 'Board',

    'files.open': 'Dateien',

    'labels.messages': '{n} Nachrichten',
    'labels.messages1': '1 Nachricht',
    'labels.threads': '{n} Threads',
    'labels.threads1': '1 Thread',

    'memory.open': 'Gedächtnis',

    'notify.attachment': 'hat einen Anhang geschickt',
    'notify.attachments': 'hat {n} Anhänge geschickt',
    'notify.draft': 'Mail-Entwurf zur Freigabe an {to}: {subject}',
    'notify.head.approval': '{name} braucht deine Freigabe',
    'notify.head.dm': '{name} schreibt dir',
    'notify.head.mention': '{name} erwähnt dich',
    'notify.head.question': '{name} fragt',
    'notify.head.reply': '{name} antwortet',
    'notify.head.thread': '{name} im Thread',
    'notify.noSubject': '(ohne Betreff)',
    'notify.someone': 'Jemand',
    'notify.wrote': 'hat geschrieben',

    'org.personal': 'Persönlich',

    'preview.deleted': 'Gelöscht',

    'setupCard.error.admin_required': 'Das können nur Admins dieser Organisation.',
    'setupCard.error.already_decided': 'Diese Karte ist schon beantwortet.',
    'setupCard.error.already_done': 'Das ist schon eingerichtet.',
    'setupCard.error.channel_failed': 'Der Channel konnte nicht angelegt werden.',
    'setupCard.error.client_failed': 'Die App konnte den Schritt nicht abschließen.',
    'setupCard.error.email_unverified': 'Bestätige zuerst deine E-Mail-Adresse.',
    'setupCard.error.guide_locked': 'Zavi lässt sich nicht bearbeiten oder löschen.',
    'setupCard.error.internal': 'Da ist etwas schiefgegangen.',
    'setupCard.error.interrupted': 'Unterbrochen. Bitte noch einmal versuchen.',
    'setupCard.error.invalid_params': 'Eine Angabe passt nicht.',
    'setupCard.error.needs_org': 'Datenschutz gibt es nur in einer Organisation.',
    'setupCard.error.not_found': 'Diese Karte gibt es nicht mehr.',
    'setupCard.error.not_verified': 'Noch nicht erledigt.',
    'setupCard.error.org_failed': 'Die Organisation konnte nicht angelegt werden.',
    'setupCard.error.privacy_first':
      'Zuerst muss in der Organisation der Datenschutz an sein (Pseudonymisierung und automatische Erkennung).',
    'setupCard.error.privacy_module_off':
      'Die Pseudonymisierung ist für dieses Modul in den Datenschutz-Einstellungen aus.',
    'setupCard.error.runtime_ack_required':
      'Ein Admin muss Claude Code/Codex für diese Organisation zuerst freigeben.',
    'setupCard.error.unavailable': 'Gerade nicht möglich. Bitte später noch einmal.',

    'threads.open': 'Threads',
  },
  en: {
    'arm.open': 'Modules',

    'board.open': 'Board',

    'files.open': 'Files',

    'labels.messages': '{n} messages',
    'labels.messages1': '1 message',
    'labels.threads': '{n} threads',
    'labels.threads1': '1 thread',

    'memory.open': 'Memory',

    'notify.attachment': 'sent an attachment',
    'notify.attachments': 'sent {n} attachments',
    'notify.draft': 'Mail draft for approval to {to}: {subject}',
    'notify.head.approval': '{name} needs your approval',
    'notify.head.dm': '{name} wrote to you',
    'notify.head.mention': '{name} mentioned you',
    'notify.head.question': '{name} is asking',
    'notify.head.reply': '{name} replied',
    'notify.head.thread': '{name} in a thread',
    'notify.noSubject': '(no subject)',
    'notify.someone': 'Someone',
    'notify.wrote': 'wrote',

    'org.personal': 'Personal',

    'preview.deleted': 'Deleted',

    'setupCard.error.admin_required': 'Only admins of this organization can do that.',
    'setupCard.error.already_decided': 'This card has already been answered.',
    'setupCard.error.already_done': 'That is already set up.',
    'setupCard.error.channel_failed': 'The channel could not be created.',
    'setupCard.error.client_failed': 'The app could not finish this step.',
    'setupCard.error.email_unverified': 'Please confirm your email address first.',
    'setupCard.error.guide_locked': 'Zavi cannot be edited or deleted.',
    'setupCard.error.internal': 'Something went wrong.',
    'setupCard.error.interrupted': 'Interrupted. Please try again.',
    'setupCard.error.invalid_params': 'Something in the details doesn’t fit.',
    'setupCard.error.needs_org': 'Privacy exists only in an organization.',
    'setupCard.error.not_found': 'This card no longer exists.',
    'setupCard.error.not_verified': 'Not done yet.',
    'setupCard.error.org_failed': 'The organization could not be created.',
    'setupCard.error.privacy_first':
      'Privacy needs to be on in the organization first (pseudonymisation and automatic detection).',
    'setupCard.error.privacy_module_off':
      'Pseudonymisation is switched off for this module in the privacy settings.',
    'setupCard.error.runtime_ack_required':
      'An admin has to approve Claude Code/Codex for this organization first.',
    'setupCard.error.unavailable': 'Not possible right now. Please try again later.',

    'threads.open': 'Threads',
  },
});

/**
 * Reopens the catalog module for types only; nothing of this block exists at run time. It merges
 * with the module's own declarations because this file has an import and is therefore a module
 * itself. Without one, the block would declare the module afresh instead of extending it.
 */
declare module '@/lib/texts/catalog' {
  // The body stays empty because the members come from the inferred type of `texts`. It has to be
  // an interface, as declarations of the same interface merge and a type alias could not be
  // declared a second time.
  interface Texts extends Keys<typeof texts> {}
}
