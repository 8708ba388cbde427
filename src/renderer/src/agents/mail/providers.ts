/*
 * Holds what the interface knows about single mail providers, in two tables with the provider id
 * as key: the marks and the setup guides. The tables are independent, so a provider can have a
 * mark but no guide, as ionos does. The guides contain only text keys, which are translated when
 * they are shown.
 */
import type { MailPreset } from '@/lib/api/mailboxes';
import { type TextKey, translate } from '@/lib/texts/translate';
import './texts';

interface Mark {
  letter: string;
  background: string;
  color: string;
}

/**
 * White is the default for the letter. The bright yellow of webde needs a dark one.
 */
const mark = (letter: string, background: string, color = 'white'): Mark => ({ letter, background, color });

export const PROVIDER_MARKS: Readonly<Record<string, Mark>> = {
  gmail: mark('G', '#ea4335'),
  google_workspace: mark('G', '#4285f4'),
  outlook: mark('O', '#0f6cbd'),
  microsoft365: mark('M', '#d83b01'),
  icloud: mark('i', '#3693f3'),
  gmx: mark('G', '#1c449b'),
  webde: mark('W', '#ffd800', '#333'),
  ionos: mark('I', '#003d8f'),
  strato: mark('S', '#f80'),
  telekom: mark('T', '#e20074'),
  posteo: mark('P', '#5c9c3c'),
  mailbox_org: mark('m', '#00507a'),
};

interface MailGuide {
  title: TextKey;
  /**
   * The notice uses each step as its React key, so a guide must not contain the same step twice.
   */
  steps: TextKey[];
  /**
   * Filled into the title and the steps. This lets gmx and webde share a title and their second
   * step, with only the name differing.
   */
  values?: { name: string };
}

/** The steps that a person has to take at their provider before the application can use the mailbox. */
const GUIDES: Readonly<Record<string, MailGuide>> = {
  gmail: {
    title: 'mail.guide.gmail.title',
    steps: ['mail.guide.google.1', 'mail.guide.google.2', 'mail.guide.google.3'],
  },
  google_workspace: {
    title: 'mail.guide.google_workspace.title',
    steps: ['mail.guide.google.1', 'mail.guide.google.2', 'mail.guide.google.3', 'mail.guide.google.4'],
  },
  icloud: { title: 'mail.guide.icloud.title', steps: ['mail.guide.icloud.1', 'mail.guide.icloud.2'] },
  outlook: {
    title: 'mail.guide.outlook.title',
    steps: ['mail.guide.outlook.1', 'mail.guide.outlook.2', 'mail.guide.outlook.3'],
  },
  gmx: {
    title: 'mail.guide.imap.title',
    steps: ['mail.guide.gmx.1', 'mail.guide.imap.2'],
    values: { name: 'GMX' },
  },
  webde: {
    title: 'mail.guide.imap.title',
    steps: ['mail.guide.webde.1', 'mail.guide.imap.2'],
    values: { name: 'WEB.DE' },
  },
  telekom: { title: 'mail.guide.telekom.title', steps: ['mail.guide.telekom.1', 'mail.guide.telekom.2'] },
};

/**
 * The check for an own key matters because an id such as 'constructor' would otherwise find an
 * inherited member of the object.
 */
export const mailProviderGuide = (id: string | undefined): MailGuide | undefined =>
  id && Object.hasOwn(GUIDES, id) ? GUIDES[id] : undefined;

/** Returns a text that says how the servers of an address were found. */
export function providerSourceText({ provider, source }: MailPreset): string {
  // With a provider, every source except 'mx' gives the text for a known one. Without a provider,
  // everything except 'autoconfig' is described as a guess.
  if (provider) {
    return translate(source === 'mx' ? 'mail.providerMx' : 'mail.providerKnown', { name: provider.name });
  }
  return translate(source === 'autoconfig' ? 'mail.providerAuto' : 'mail.providerGuess');
}
