/*
 * Registers the German and English wording of the agent overview and adds its keys to the type of
 * the text catalog. Registration happens when the module is imported, which is why the overview
 * page imports it without using a name from it. Words in braces are placeholders for the values
 * that callers pass to `translate`.
 */
import { defineTexts, type Keys } from '@/lib/texts/catalog';

/**
 * Both languages have to carry the same keys. The `ac.os.short.` keys are put together at run time
 * from an agent's `os_access`, so their endings must match the values of that field, and a search
 * for a whole key won't find this use. The wording of `ac.pill.paused` begins with that of
 * `ac.paused` in both languages; the status pill relies on this to avoid announcing "Paused"
 * twice.
 */
export const texts = defineTexts({
  de: {
    'ac.active': 'Aktiv',
    'ac.activeOff': 'Pausiert, bleibt aber gespeichert.',
    'ac.activeOn': 'Antwortet und läuft zu seinen Zeiten.',
    'ac.call': 'Anrufen',
    'ac.chatFailed': 'Das Gespräch mit {name} ließ sich nicht öffnen',
    'ac.deleteMenu': '{name} löschen …',
    'ac.group.access': 'Zugriffe und Konten',
    'ac.group.personal': 'Persönlich',
    'ac.group.work': 'Arbeit',
    'ac.keys.at1': 'Bei 1 Dienst',
    'ac.keys.atN': 'Bei {n} Diensten',
    'ac.lastRun': 'Letzter Lauf',
    'ac.lastRunFailed': 'Letzter Lauf fehlgeschlagen',
    'ac.more': 'Mehr zu {name}',
    'ac.noMailbox': 'Kein Postfach',
    'ac.now': 'Gerade',
    'ac.openRun': 'Lauf ansehen',
    'ac.os.short.control': 'Mac bedienen',
    'ac.os.short.off': 'Mac bedienen: aus',
    'ac.os.short.view': 'Mac: nur ansehen',
    'ac.pause': 'Pausieren',
    'ac.paused': 'Pausiert',
    'ac.pill.paused': 'Pausiert: reagiert auf nichts, bis du wieder einschaltest.',
    'ac.pill.toLog': 'Verlauf ansehen',
    'ac.resume': 'Wieder einschalten',
    'ac.stopRun': 'Lauf anhalten',
    'ac.toChat': 'Zum Chat',
    'ac.voiceDefault': 'Standard',
    'ac.waitingYou': 'Wartet auf dich',

    'guide.profileIntro':
      'Zavi richtet deine Bolm mit dir ein: fragt, wobei Agents helfen sollen, schlägt Agents, Channels und Verbindungen vor und legt sie an, sobald du auf der Karte zustimmst. Selbst legt Zavi nie etwas an.',

    'profile.message': 'Nachricht schreiben',
    'profile.workshopOn': 'Werkstatt an',
  },
  en: {
    'ac.active': 'Active',
    'ac.activeOff': 'Paused, but kept.',
    'ac.activeOn': 'Replies and runs on schedule.',
    'ac.call': 'Call',
    'ac.chatFailed': 'The conversation with {name} could not be opened',
    'ac.deleteMenu': 'Delete {name} …',
    'ac.group.access': 'Access and accounts',
    'ac.group.personal': 'Personal',
    'ac.group.work': 'Work',
    'ac.keys.at1': 'At 1 service',
    'ac.keys.atN': 'At {n} services',
    'ac.lastRun': 'Last run',
    'ac.lastRunFailed': 'Last run failed',
    'ac.more': 'More for {name}',
    'ac.noMailbox': 'No mailbox',
    'ac.now': 'Right now',
    'ac.openRun': 'View run',
    'ac.os.short.control': 'Uses Mac',
    'ac.os.short.off': 'Use Mac: off',
    'ac.os.short.view': 'Mac: view only',
    'ac.pause': 'Pause',
    'ac.paused': 'Paused',
    'ac.pill.paused': 'Paused: reacts to nothing until you switch it back on.',
    'ac.pill.toLog': 'View history',
    'ac.resume': 'Turn back on',
    'ac.stopRun': 'Stop run',
    'ac.toChat': 'Go to chat',
    'ac.voiceDefault': 'Default',
    'ac.waitingYou': 'Waiting for you',

    'guide.profileIntro':
      'Zavi sets up your bolm with you: asks what agents should help with, suggests agents, channels and connections and creates them as soon as you agree on the card. Zavi never creates anything on its own.',

    'profile.message': 'Send message',
    'profile.workshopOn': 'Workshop on',
  },
});

/**
 * Declaration merging adds the keys to the catalog's `Texts`, and it works for interfaces but not
 * for type aliases. The keys are derived from the table, so a new text needs no change here.
 */
declare module '@/lib/texts/catalog' {
  interface Texts extends Keys<typeof texts> {}
}
