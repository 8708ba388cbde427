/*
 * Holds the German and English texts of the setup checklist and adds their keys to the types of
 * the shared text catalogue. The steps agent, module, channel, team and privacy each have a title,
 * an explanation in `sub` and a button label in `do`. The remaining keys belong to the list as a
 * whole. The key types are derived from the object, so a new text needs no second declaration.
 */
import { defineTexts, type Keys } from '@/lib/texts/catalog';

/**
 * Both languages have the same keys, and a key added to one belongs in the other too. The names in
 * braces are placeholders and must not be translated: `{done}` and `{total}` are spelled the same
 * in both texts.
 */
export const texts = defineTexts({
  de: {
    'setupList.agent.do': 'Agent anlegen',
    'setupList.agent.sub':
      'Ein Agent übernimmt eine Aufgabe für dich, zum Beispiel Mails sortieren oder Code prüfen.',
    'setupList.agent.title': 'Ersten Agent anlegen',
    'setupList.allDone': 'Alles eingerichtet',
    'setupList.channel.do': 'Channel anlegen',
    'setupList.channel.sub': 'Ein Channel hält Gespräche zu einem Thema mit Menschen und Agents zusammen.',
    'setupList.channel.title': 'Channel für ein Thema anlegen',
    'setupList.done': 'Erledigt',
    'setupList.module.do': 'Module ansehen',
    'setupList.module.sub': 'Module geben deinen Agents Zugriff auf Mail, Kalender, GitHub und mehr.',
    'setupList.module.title': 'Ein Werkzeug verbinden',
    'setupList.privacy.do': 'Einrichten',
    'setupList.privacy.sub': 'Namen, Adressen und Nummern gehen nur pseudonymisiert an die KI.',
    'setupList.privacy.title': 'Datenschutz einrichten',
    'setupList.progress': '{done} von {total} erledigt',
    'setupList.sub': 'Was deine Bolm noch braucht. Erledigtes hakt sich von selbst ab.',
    'setupList.team.do': 'Einladen',
    'setupList.team.sub': 'Kolleginnen und Kollegen arbeiten mit derselben Bolm und denselben Agents.',
    'setupList.team.title': 'Team einladen',
    'setupList.zavi': 'Lieber im Gespräch? Zavi richtet es Schritt für Schritt mit dir ein.',
    'setupList.zaviOpen': 'Zavi schreiben',
  },
  en: {
    'setupList.agent.do': 'Create agent',
    'setupList.agent.sub': 'An agent takes on a task for you, for example sorting mail or reviewing code.',
    'setupList.agent.title': 'Create your first agent',
    'setupList.allDone': 'All set up',
    'setupList.channel.do': 'Create channel',
    'setupList.channel.sub':
      'A channel keeps conversations about one topic together, with people and agents.',
    'setupList.channel.title': 'Create a channel for a topic',
    'setupList.done': 'Done',
    'setupList.module.do': 'View modules',
    'setupList.module.sub': 'Modules give your agents access to mail, calendar, GitHub and more.',
    'setupList.module.title': 'Connect a tool',
    'setupList.privacy.do': 'Set up',
    'setupList.privacy.sub': 'Names, addresses and numbers reach the AI only as pseudonyms.',
    'setupList.privacy.title': 'Set up privacy',
    'setupList.progress': '{done} of {total} done',
    'setupList.sub': 'What your bolm still needs. Finished steps tick themselves off.',
    'setupList.team.do': 'Invite',
    'setupList.team.sub': 'Colleagues work with the same bolm and the same agents.',
    'setupList.team.title': 'Invite your team',
    'setupList.zavi': 'Rather talk it through? Zavi sets it up with you step by step.',
    'setupList.zaviOpen': 'Message Zavi',
  },
});

/**
 * Extends the catalogue's types without any effect at runtime. The path has to name the same
 * module as the import above, or the keys would be added elsewhere.
 */
declare module '@/lib/texts/catalog' {
  // This has to be an interface, because interfaces of the same name merge and type aliases don't.
  interface Texts extends Keys<typeof texts> {}
}
