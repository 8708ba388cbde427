/*
 * Holds the German and English wording for a module's privacy notice and the state of its consent.
 * Both languages fill the same interface, so a text that is added to only one of them fails type
 * checking. Entries that name an organisation or a module are functions, because the name stands
 * at a different place in each sentence. `privacyStatusRows` in notice.ts receives one of the two
 * sets and picks the state and the hint from it.
 */
import type { KitLanguage } from '../language';

export interface NoticeLabels {
  loadFailed: string;
  row: string;
  needsTitle: string;
  missing: string;
  missingText: string;
  orgAdminHint: (org: string) => string;
  you: string;
  accepted: string;
  /**
   * Chosen when a consent is recorded, but its hash differs from that of the current notice.
   */
  outdated: string;
  open: string;
  orgOkHint: string;
  needsHint: string;
  /**
   * Chosen when the person may accept an open notice but needn't do so yet: they are just
   * connecting the module, or it isn't in use.
   */
  askedHint: string;
  action: string;
  title: (module: string) => string;
  introUser: string;
  introOrg: (org: string) => string;
  published: string;
  acceptConnect: string;
  acceptActivate: string;
  accept: string;
  cancel: string;
  close: string;
}

export const noticeLabels: Record<KitLanguage, NoticeLabels> = {
  de: {
    loadFailed: 'Der Datenschutzhinweis ließ sich nicht laden.',
    row: 'Datenschutzhinweis',
    needsTitle: 'Datenschutzhinweis offen',
    missing: 'Datenschutzhinweis fehlt',
    missingText: 'Ohne ihn lässt sich das Modul nicht verbinden.',
    // `||` also catches an empty name, so the sentence then speaks of "eurer Org" instead of
    // leaving a gap.
    orgAdminHint: (org) =>
      `Ein Admin von ${org || 'eurer Org'} muss zuerst den Datenschutzhinweis akzeptieren.`,
    you: 'Für dich',
    accepted: 'Akzeptiert',
    outdated: 'Es gibt eine neue Fassung',
    open: 'Noch nicht akzeptiert',
    orgOkHint: 'Gilt für alle in der Org.',
    needsHint: 'Lies ihn und akzeptiere ihn, damit das Modul weiterläuft.',
    askedHint: 'Wir fragen dich beim Verbinden danach.',
    action: 'Hinweis akzeptieren',
    title: (module) => `Datenschutzhinweis zu ${module}`,
    introUser: 'Lies bitte, was mit deinen Daten geschieht.',
    // Has no fallback for the name, unlike `orgAdminHint`, so it needs one that isn't empty.
    introOrg: (org) => `Du akzeptierst ihn für alle in ${org}.`,
    published: 'Stand',
    acceptConnect: 'Akzeptieren und verbinden',
    acceptActivate: 'Akzeptieren und aktivieren',
    accept: 'Akzeptieren',
    cancel: 'Abbrechen',
    close: 'Schließen',
  },
  en: {
    loadFailed: 'The privacy notice could not be loaded.',
    row: 'Privacy notice',
    needsTitle: 'Privacy notice open',
    missing: 'Privacy notice missing',
    missingText: 'The module can’t be connected without it.',
    orgAdminHint: (org) => `An admin of ${org || 'your org'} has to accept the privacy notice first.`,
    you: 'For you',
    accepted: 'Accepted',
    outdated: 'There is a new version',
    open: 'Not accepted yet',
    orgOkHint: 'Holds for everyone in the org.',
    needsHint: 'Read and accept it so the module keeps working.',
    askedHint: 'We ask for it when you connect.',
    action: 'Accept notice',
    title: (module) => `Privacy notice for ${module}`,
    introUser: 'Please read what happens with your data.',
    introOrg: (org) => `You accept it for everyone in ${org}.`,
    published: 'As of',
    acceptConnect: 'Accept and connect',
    acceptActivate: 'Accept and enable',
    accept: 'Accept',
    cancel: 'Cancel',
    close: 'Close',
  },
};
