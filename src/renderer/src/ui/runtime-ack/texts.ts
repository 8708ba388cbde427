/*
 * Defines the German and English wording around the approval of external runtimes: the dialog that
 * blocks an action, the hints in the runtime picker, and the section that shows or revokes the
 * approval. `runtime-ack.ts` imports this module only for its effect, so the definitions have run
 * before its functions look up a `rack.` key. The declaration at the end adds the same keys to the
 * catalog's type. The text that an admin actually confirms isn't here, because it comes with the
 * loaded record and `runtimeAckText` picks its language.
 */
import { defineTexts, type Keys } from '@/lib/texts/catalog';

/**
 * Both languages hold the same keys and the same placeholders, and a change to one has to be made
 * in the other. Names in braces must match the values that the caller passes: `rack.blockedTitle`
 * with the org Nord ends in "is not approved in Nord yet", and `rack.blockedTitleNoOrg` stands in
 * when the name is missing. The two texts with double square brackets are shown through
 * `translateRich`, so moving such brackets into a text that goes through plain `translate` needs a
 * change at the caller too. `rack.confirmCreate` and `rack.confirmSave` are chosen through the
 * `CONFIRM` table in the dialog, so a search for direct `translate` calls doesn't find them.
 */
export const texts = defineTexts({
  de: {
    'rack.blockedAdmin':
      'Du bist {role} und kannst das jetzt bestätigen. Es gilt für die ganze Organisation und lässt sich unter [[Einstellungen → Organisation]] wieder zurücknehmen.',
    'rack.blockedLead':
      'Ein Agent mit {runtime} schickt Inhalte der Organisation über das persönliche Abo an den Anbieter in den USA. Das muss ein Owner oder Admin einmal für die Organisation bestätigen.',
    'rack.blockedMember':
      'Bitte einen Owner oder Admin, das unter [[Einstellungen → Organisation → Claude Code & Codex]] zu bestätigen. Bis dahin kannst du den Agent mit Zavi als Laufzeit anlegen.',
    'rack.blockedTitle': '{runtime} ist in {org} noch nicht freigegeben',
    'rack.blockedTitleNoOrg': '{runtime} ist in dieser Organisation noch nicht freigegeben',
    'rack.changed': 'Der Text hat sich gerade geändert. Bitte lies ihn noch einmal und bestätige erneut.',
    'rack.confirm': 'Freigeben',
    'rack.confirmCreate': 'Bestätigen und anlegen',
    'rack.confirmed': 'Claude Code und Codex sind freigegeben',
    'rack.confirmOnly': 'Bestätigen',
    'rack.confirmSave': 'Bestätigen und speichern',
    'rack.loadFailed': 'Der Text ließ sich nicht laden.',
    'rack.memberHint': 'Bestätigen kann nur ein Owner oder Admin der Organisation.',
    'rack.off': 'Nicht freigegeben',
    'rack.offHint':
      'Agents mit Claude Code oder Codex lassen sich in dieser Organisation noch nicht anlegen, umstellen oder starten.',
    'rack.on': 'Freigegeben',
    'rack.onAt': 'Freigegeben am {date}.',
    'rack.onBy': 'Freigegeben von {name} am {date}.',
    'rack.pickerAdmin':
      'In dieser Organisation noch nicht freigegeben, ein Owner oder Admin bestätigt das einmal für alle.',
    'rack.pickerMember':
      'In dieser Organisation noch nicht freigegeben. Ein Owner oder Admin muss das zuerst in den Organisations-Einstellungen bestätigen.',
    'rack.revoke': 'Freigabe zurücknehmen',
    'rack.revoked': 'Freigabe zurückgenommen',
    'rack.revokeFailed': 'Konnte die Freigabe nicht zurücknehmen',
    'rack.revokeText':
      'Bestehende Agents mit Claude Code oder Codex starten in dieser Organisation danach nicht mehr, und neue lassen sich nicht anlegen, bis ein Owner oder Admin erneut bestätigt.',
    'rack.revokeTitle': 'Freigabe für Claude Code & Codex zurücknehmen?',
    'rack.sectionFailed': 'Freigabe ließ sich nicht laden',
    'rack.textAdmin': 'Das bestätigst du für die Organisation:',
    'rack.textMember': 'Das bestätigt ein Owner oder Admin für die Organisation:',
    'rack.title': 'Claude Code & Codex',
    'rack.understood': 'Verstanden',
  },
  en: {
    'rack.blockedAdmin':
      'You are {role} and can confirm this now. It applies to the whole organization and can be revoked under [[Settings → Organization]].',
    'rack.blockedLead':
      'An agent with {runtime} sends content of the organization to the provider in the USA through a personal subscription. An owner or admin has to confirm this once for the organization.',
    'rack.blockedMember':
      'Ask an owner or admin to confirm this under [[Settings → Organization → Claude Code & Codex]]. Until then you can create the agent with Zavi as its runtime.',
    'rack.blockedTitle': '{runtime} is not approved in {org} yet',
    'rack.blockedTitleNoOrg': '{runtime} is not approved in this organization yet',
    'rack.changed': 'The text has just changed. Please read it again and confirm once more.',
    'rack.confirm': 'Approve',
    'rack.confirmCreate': 'Confirm and create',
    'rack.confirmed': 'Claude Code and Codex are approved',
    'rack.confirmOnly': 'Confirm',
    'rack.confirmSave': 'Confirm and save',
    'rack.loadFailed': 'The text could not be loaded.',
    'rack.memberHint': 'Only an owner or admin of the organization can confirm this.',
    'rack.off': 'Not approved',
    'rack.offHint':
      'Agents with Claude Code or Codex cannot be created, switched over or started in this organization yet.',
    'rack.on': 'Approved',
    'rack.onAt': 'Approved on {date}.',
    'rack.onBy': 'Approved by {name} on {date}.',
    'rack.pickerAdmin':
      'Not approved in this organization yet, an owner or admin confirms this once for everyone.',
    'rack.pickerMember':
      'Not approved in this organization yet. An owner or admin has to confirm it in the organization settings first.',
    'rack.revoke': 'Revoke approval',
    'rack.revoked': 'Approval revoked',
    'rack.revokeFailed': 'Could not revoke the approval',
    'rack.revokeText':
      'Existing agents with Claude Code or Codex in this organization will no longer start, and new ones cannot be created until an owner or admin confirms again.',
    'rack.revokeTitle': 'Revoke approval for Claude Code & Codex?',
    'rack.sectionFailed': 'Approval could not be loaded',
    'rack.textAdmin': 'This is what you confirm for the organization:',
    'rack.textMember': 'This is what an owner or admin confirms for the organization:',
    'rack.title': 'Claude Code & Codex',
    'rack.understood': 'Got it',
  },
});

/**
 * Extends the catalog's own `Texts` interface instead of declaring a new one. This exists only for
 * type checking and adds nothing at run time, so the wording itself still depends on the
 * `defineTexts` call above.
 */
declare module '@/lib/texts/catalog' {
  // The body is empty because the keys are derived from `texts`, so a new text needs no second
  // entry here. It has to be an interface, since declarations of an interface merge while a type
  // alias can't be reopened.
  interface Texts extends Keys<typeof texts> {}
}
