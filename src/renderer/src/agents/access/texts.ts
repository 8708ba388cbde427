/*
 * Holds the German and English wording for what an agent may reach: the person's computer, their
 * other devices and the agent's own browser. `defineTexts` is called with both languages while the
 * module loads, so the module has to be imported before its keys are looked up. The type of the
 * same object then feeds the `Texts` interface at the end, which ties the keys known to the type
 * checker to the entries written here. A new text is therefore one entry per language, with no
 * separate list of keys to maintain.
 */
import { defineTexts, type Keys } from '@/lib/texts/catalog';

export const texts = defineTexts({
  de: {
    'ac.access.off': '{what} aus',
    'ac.access.on': '{what} an',
    'ac.os.now.control': 'Mac bedienen an',
    'ac.os.now.control@win': 'Computer bedienen an',
    'ac.os.now.off': 'Mac bedienen aus',
    'ac.os.now.off@win': 'Computer bedienen aus',
    'ac.os.now.view': 'Mac nur ansehen',
    'ac.os.now.view@win': 'Computer nur ansehen',
    'ac.os.lead': 'Was {name} auf deinem Rechner darf. Gilt sofort.',
    'ac.screenOff': 'Bildschirm aus',
    'ac.screenOn': 'Bildschirm an',

    'deviceAccess.desc':
      'Was dieser Agent auf deinen eigenen Geräten nutzen darf, wenn das Gerät den Bereich anbietet. Änderungen und Abfragen, die du nicht selbst ausgelöst hast, bestätigst du jedes Mal.',
    'deviceAccess.photosNeedsWorkshop': 'Geht nur mit Werkstatt, schalte sie oben ein.',
    'deviceAccess.title': 'Geräte-Zugriffe',

    'os.control': 'Bedienen',
    'os.desc.control':
      'Dazu Maus, Tastatur, Apps, Dateien und Shell. Riskantes bestätigst du im Chat, am Mac oder am Handy.',
    'os.desc.control@win':
      'Dazu Maus, Tastatur, Apps, Dateien und Shell. Riskantes bestätigst du im Chat, am Computer oder am Handy.',
    'os.desc.off': 'Kein Zugriff auf deinen Rechner.',
    'os.desc.view': 'Screenshots, offene Fenster und Bedienelemente lesen, nichts anfassen.',
    'os.device': 'Gerät',
    'os.deviceAuto': 'Zuletzt benutzter Mac',
    'os.deviceAuto@win': 'Zuletzt benutzter Computer',
    'os.emailUnverified': 'E-Mail-Adresse noch nicht bestätigt.',
    'os.noDevice': 'Noch kein Mac verbunden, schalte ihn in den Einstellungen unter „Dieser Mac“ ein.',
    'os.noDevice@win':
      'Noch kein Computer verbunden, schalte ihn in den Einstellungen unter „Dieser PC“ ein.',
    'os.off': 'Aus',
    'os.offline': 'offline',
    'os.online': 'online',
    'os.title': 'Darf meinen Mac bedienen',
    'os.title@win': 'Darf meinen Computer bedienen',
    'os.view': 'Nur ansehen',

    'screen.forgetConfirm': 'Anmeldungen löschen',
    'screen.forgetFailed': 'Anmeldungen ließen sich nicht löschen',
    'screen.forgetKeep': 'Behalten',
    'screen.forgetText':
      'Der Browser von {name} merkt sich Anmeldungen und Cookies. Löschen, damit beim nächsten Einschalten niemand mehr angemeldet ist?',
    'screen.forgetTitle': 'Anmeldungen löschen?',
    'screen.switchDesc':
      'Ein eigener Browser in seiner Werkstatt, den du live siehst und übernehmen kannst, für Seiten mit Anmeldung, Downloads und Uploads.',
    'screen.switchNeedsWorkshop': 'Geht nur mit Werkstatt, schalte sie oben ein.',
    'screen.switchTitle': 'Eigener Bildschirm',
  },
  en: {
    'ac.access.off': '{what} off',
    'ac.access.on': '{what} on',
    'ac.os.now.control': 'Use Mac on',
    'ac.os.now.control@win': 'Use computer on',
    'ac.os.now.off': 'Use Mac off',
    'ac.os.now.off@win': 'Use computer off',
    'ac.os.now.view': 'Mac view only',
    'ac.os.now.view@win': 'Computer view only',
    'ac.os.lead': 'What {name} may do on your computer. Applies right away.',
    'ac.screenOff': 'Screen off',
    'ac.screenOn': 'Screen on',

    'deviceAccess.desc':
      'What this agent may use on your own devices, where the device offers it. Changes, and requests you did not start yourself, need your confirmation every time.',
    'deviceAccess.photosNeedsWorkshop': 'Needs the workshop, turn it on above.',
    'deviceAccess.title': 'Device access',

    'os.control': 'Control',
    'os.desc.control':
      'Plus mouse, keyboard, apps, files and shell. You confirm risky actions in the chat, on the Mac or your phone.',
    'os.desc.control@win':
      'Plus mouse, keyboard, apps, files and shell. You confirm risky actions in the chat, on the computer or your phone.',
    'os.desc.off': 'No access to your computer.',
    'os.desc.view': 'Read screenshots, open windows and controls, without touching anything.',
    'os.device': 'Device',
    'os.deviceAuto': 'Last used Mac',
    'os.deviceAuto@win': 'Last used computer',
    'os.emailUnverified': 'Email address not confirmed yet.',
    'os.noDevice': 'No Mac connected yet, turn it on in Settings under “This Mac”.',
    'os.noDevice@win': 'No computer connected yet, turn it on in Settings under “This PC”.',
    'os.off': 'Off',
    'os.offline': 'offline',
    'os.online': 'online',
    'os.title': 'May use my Mac',
    'os.title@win': 'May use my computer',
    'os.view': 'View only',

    'screen.forgetConfirm': 'Delete logins',
    'screen.forgetFailed': 'Logins could not be deleted',
    'screen.forgetKeep': 'Keep',
    'screen.forgetText':
      "{name}'s browser remembers logins and cookies. Delete them so nobody is signed in when you turn the screen on again?",
    'screen.forgetTitle': 'Delete logins?',
    'screen.switchDesc':
      'Its own browser in its workshop that you can watch live and take over, for sites with logins, downloads and uploads.',
    'screen.switchNeedsWorkshop': 'Needs the workshop, turn it on above.',
    'screen.switchTitle': 'Own screen',
  },
});

/**
 * The import at the top makes this a module, so the block extends the existing catalogue module
 * instead of declaring a new one. It has no effect at run time. The path must stay the same as in
 * the import, or the keys would be added to a different module's types.
 */
declare module '@/lib/texts/catalog' {
  // The body is empty because the members come from `Keys<typeof texts>`. Interfaces of the same
  // name merge, which lets several text modules add their keys to one `Texts` without knowing of
  // each other.
  interface Texts extends Keys<typeof texts> {}
}
