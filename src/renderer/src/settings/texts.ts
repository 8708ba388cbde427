/*
 * Supplies the German and English wording for the settings navigation and for related parts such
 * as the save bar and the creation of an organisation. The texts are handed over while the module
 * loads, and the declaration at the end adds their keys to the shared type at compile time. The
 * settings view imports this module without taking a name from it, so that import looks unused but
 * is what makes the texts load with the view.
 */
import { defineTexts, type Keys } from '@/lib/texts/catalog';

/**
 * Both languages hold the same keys, and a key added to one belongs in the other too. Placeholders
 * such as {name} and {n} must keep their spelling in both, while their position in the sentence
 * may differ. Section labels refer to these keys as plain strings, so renaming one here also means
 * changing it there.
 */
export const texts = defineTexts({
  de: {
    'dev1.title': 'Dieser Mac',
    'dev1.title@win': 'Dieser PC',

    'guide.settings': 'Einrichtung',

    'orgNew.create': 'Anlegen und wechseln',
    'orgNew.creating': 'Wird angelegt …',
    'orgNew.done': '{name} ist angelegt',
    'orgNew.hint': 'Lässt sich später ändern. Du bist danach Owner.',
    'orgNew.name': 'Name und Bild',
    'orgNew.namePlaceholder': 'z. B. Nordlicht GmbH',

    'orgset.members': 'Mitglieder',

    's1.back': 'Zurück zur App',
    's1.create.title': 'Organisation anlegen',
    's1.groupDevice': 'Gerät',
    's1.groupYou': 'Du',
    's1.members.invite': 'Leute einladen',
    's1.moreAbout': 'Mehr zu {name}',
    's1.orgGeneral': 'Allgemein',
    's1.profile': 'Profil',
    's1.security': 'Sicherheit',

    'savebar.label': 'Ungespeicherte Änderungen',
    'savebar.many': '{n} Änderungen',
    'savebar.one': '1 Änderung',

    'settings.accountMore': 'Mehr zu {name}',
    'settings.agents': 'Agents',
    'settings.appearance': 'Darstellung',
    'settings.groupOrg': 'Organisation',
    'settings.legal': 'Rechtliches',
    'settings.logout': 'Abmelden',
    'settings.memory': 'Gedächtnis',
    'settings.modules': 'Module',
    'settings.notifications': 'Benachrichtigungen',
    'settings.org': 'Organisation',
    'settings.orgs': 'Organisationen',
    'settings.previews': 'Previews',
    'settings.privacy': 'Datenschutz',
    'settings.runtimes': 'Laufzeiten',
    'settings.thisComputer': 'Dieser Computer',
    'settings.title': 'Einstellungen',

    'tour.open': 'Tour ansehen',
    'tour.openHint': 'Zeigt dir in ein paar Schritten, wo was ist.',
  },
  en: {
    'dev1.title': 'This Mac',
    'dev1.title@win': 'This PC',

    'guide.settings': 'Setup',

    'orgNew.create': 'Create and switch',
    'orgNew.creating': 'Creating …',
    'orgNew.done': '{name} was created',
    'orgNew.hint': 'You can change it later. You will be the owner.',
    'orgNew.name': 'Name and image',
    'orgNew.namePlaceholder': 'e.g. Northlight Ltd',

    'orgset.members': 'Members',

    's1.back': 'Back to app',
    's1.create.title': 'Create organization',
    's1.groupDevice': 'Device',
    's1.groupYou': 'You',
    's1.members.invite': 'Invite people',
    's1.moreAbout': 'More about {name}',
    's1.orgGeneral': 'General',
    's1.profile': 'Profile',
    's1.security': 'Security',

    'savebar.label': 'Unsaved changes',
    'savebar.many': '{n} changes',
    'savebar.one': '1 change',

    'settings.accountMore': 'More for {name}',
    'settings.agents': 'Agents',
    'settings.appearance': 'Appearance',
    'settings.groupOrg': 'Organization',
    'settings.legal': 'Legal',
    'settings.logout': 'Sign out',
    'settings.memory': 'Memory',
    'settings.modules': 'Modules',
    'settings.notifications': 'Notifications',
    'settings.org': 'Organization',
    'settings.orgs': 'Organizations',
    'settings.previews': 'Previews',
    'settings.privacy': 'Privacy',
    'settings.runtimes': 'Runtimes',
    'settings.thisComputer': 'This computer',
    'settings.title': 'Settings',

    'tour.open': 'Take the tour',
    'tour.openHint': 'Shows you where things are in a few steps.',
  },
});

/**
 * Merges the keys into the catalog's interface. This works because TypeScript joins interface
 * declarations of the same name across modules, which it wouldn't do for a type alias. The body is
 * empty since everything comes from the extends clause.
 */
declare module '@/lib/texts/catalog' {
  interface Texts extends Keys<typeof texts> {}
}
