/*
 * Holds the German and English wording for the frame around the main view: navigation, side
 * panels, empty states, agent status and relative times. defineTexts receives both languages at
 * load time, and the declaration at the end makes the keys known to the type checker. Components
 * look a text up by its key through translate and pass values for the placeholders. The sidebar
 * imports this module for its effect alone, without using the exported object.
 */
import { defineTexts, type Keys } from '@/lib/texts/catalog';

/**
 * Both languages hold the same keys, so a key that is added, renamed or removed in one has to
 * change in the other. Names in braces are placeholders and must match what callers pass: nav.pair
 * gets a and b, watch.working gets n. They may stand anywhere in the sentence, as
 * panel.backActivity shows, with the name last in German but in the middle in English. Keys ending
 * in 1 carry the wording for a count of one, such as "1 agent working" beside "{n} agents
 * working". Callers name the key without the 1.
 */
export const texts = defineTexts({
  de: {
    'd1.orgManage': 'Organisation verwalten',

    'danger.typeName': 'Zur Bestätigung „{name}“ eintippen',

    'empty.memory.text': 'Was Zavi und deine Agents über dich und deine Arbeit lernen, erscheint hier.',
    'empty.memory.title': 'Noch nichts gemerkt',
    'empty.memory.type.text': 'Sobald sich jemand so etwas merkt, steht es hier.',
    'empty.memory.type.title': 'Noch nichts unter „{type}“',
    'empty.modules.title': 'Noch keine Module',
    'empty.search.error.text': 'Springen zu Channels und Agents geht weiter.',
    'empty.search.error.title': 'Suche nicht erreichbar',

    'guide.name': 'Zavi',
    'guide.pinnedLabel': 'Zavi · Einrichtung',
    'guide.sub': 'Einrichtung',

    'md.copied': 'Kopiert',
    'md.copy': 'Kopieren',
    'md.footnotes': 'Fußnoten',

    'nav.account': 'Konto und Einstellungen',
    'nav.agentTalk': 'Zwischen Agents',
    'nav.channels': 'Channels',
    'nav.dms': 'Direktnachrichten',
    'nav.lists': 'Channels und Direktnachrichten',
    'nav.newAgent': 'Agent anlegen',
    'nav.newChannel': 'Channel anlegen',
    'nav.pair': '{a} und {b}',
    'nav.search': 'Suchen',
    'nav.settings': 'Einstellungen',
    'nav.switchOrg': 'Organisation wechseln',

    'navHistory.back': 'Zurück',
    'navHistory.forward': 'Vorwärts',
    'navHistory.label': 'Besuchte Orte',

    'org.role.admin': 'Admin',
    'org.role.member': 'Mitglied',
    'org.role.owner': 'Owner',
    'org.unreadDot': 'Neues',
    'org.unreadNotify': '{n} neue Mitteilungen',

    'org.unreadNotify1': '1 neue Mitteilung',
    'orgNew.title': 'Organisation anlegen',

    'panel.back': 'Zurück',
    'panel.backActivity': 'Zurück zum Verlauf von {name}',
    'panel.backMembers': 'Zurück zu den Mitgliedern',
    'panel.backProfile': 'Zurück zu {name}',
    'panel.backRun': 'Zurück zum Verlauf',
    'panel.backThread': 'Zurück zum Thread',
    'panel.resize': 'Breite der Seitenleiste',
    'panel.resizeHint': 'Ziehen oder Pfeiltasten · Doppelklick: Standardbreite',
    'panel.resizeSidebar': 'Breite der Channel-Liste',

    'threads.badge': 'Threads, {n} neue Antworten',
    'threads.badge1': 'Threads, 1 neue Antwort',

    'time.h': 'vor {n} Std',
    'time.min': 'vor {n} Min',
    'time.now': 'gerade eben',

    'watch.errors': '{n} Fehler',
    'watch.errors1': '1 Fehler',
    'watch.quiet': 'Alle Agents ruhen',
    'watch.waiting': '{n} warten',
    'watch.waiting1': '1 wartet',
    'watch.working': '{n} Agents arbeiten',
    'watch.working1': '1 Agent arbeitet',
  },
  en: {
    'd1.orgManage': 'Manage organization',

    'danger.typeName': 'Type “{name}” to confirm',

    'empty.memory.text': 'What Zavi and your agents learn about you and your work shows up here.',
    'empty.memory.title': 'Nothing remembered yet',
    'empty.memory.type.text': 'When someone remembers something like this, it shows up here.',
    'empty.memory.type.title': 'Nothing under “{type}” yet',
    'empty.modules.title': 'No modules yet',
    'empty.search.error.text': 'Jumping to channels and agents still works.',
    'empty.search.error.title': 'Search is not reachable',

    'guide.name': 'Zavi',
    'guide.pinnedLabel': 'Zavi · Setup',
    'guide.sub': 'Setup',

    'md.copied': 'Copied',
    'md.copy': 'Copy',
    'md.footnotes': 'Footnotes',

    'nav.account': 'Account and settings',
    'nav.agentTalk': 'Between agents',
    'nav.channels': 'Channels',
    'nav.dms': 'Direct messages',
    'nav.lists': 'Channels and direct messages',
    'nav.newAgent': 'New agent',
    'nav.newChannel': 'New channel',
    'nav.pair': '{a} and {b}',
    'nav.search': 'Search',
    'nav.settings': 'Settings',
    'nav.switchOrg': 'Switch organisation',

    'navHistory.back': 'Back',
    'navHistory.forward': 'Forward',
    'navHistory.label': 'Visited places',

    'org.role.admin': 'Admin',
    'org.role.member': 'Member',
    'org.role.owner': 'Owner',
    'org.unreadDot': 'New activity',
    'org.unreadNotify': '{n} new notifications',

    'org.unreadNotify1': '1 new notification',
    'orgNew.title': 'Create organization',

    'panel.back': 'Back',
    'panel.backActivity': 'Back to {name}’s history',
    'panel.backMembers': 'Back to members',
    'panel.backProfile': 'Back to {name}',
    'panel.backRun': 'Back to history',
    'panel.backThread': 'Back to thread',
    'panel.resize': 'Side panel width',
    'panel.resizeHint': 'Drag or use arrow keys · Double-click: default width',
    'panel.resizeSidebar': 'Channel list width',

    'threads.badge': 'Threads, {n} new replies',
    'threads.badge1': 'Threads, 1 new reply',

    'time.h': '{n} h ago',
    'time.min': '{n} min ago',
    'time.now': 'just now',

    'watch.errors': '{n} errors',
    'watch.errors1': '1 error',
    'watch.quiet': 'All agents at rest',
    'watch.waiting': '{n} waiting',
    'watch.waiting1': '1 waiting',
    'watch.working': '{n} agents working',
    'watch.working1': '1 agent working',
  },
});

/**
 * Merges this catalogue's keys into the Texts interface of the catalog module. The path has to be
 * the one that the import above uses, since TypeScript extends an existing module only if the name
 * resolves to it. The block exists for the type checker alone and leaves nothing behind at run
 * time.
 */
declare module '@/lib/texts/catalog' {
  // The body is empty because the members come from the extended type. Keys is applied to the type
  // of the object above, so a new text needs no second entry here.
  interface Texts extends Keys<typeof texts> {}
}
