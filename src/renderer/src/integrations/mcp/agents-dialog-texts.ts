/*
 * Supplies the German and English wording for assigning an MCP server to agents and blocking its
 * tools, and adds the keys to the catalog's types. The dialog imports this module without using
 * its export, so that the defineTexts call runs before the first text is looked up. Removing that
 * import as unused would drop this step.
 */
import { defineTexts, type Keys } from '@/lib/texts/catalog';

/**
 * Both languages hold the same keys and the same placeholders for each key, so a new text or
 * placeholder has to be added twice. {tools} in 'mcpAgents.introAfter' receives a finished phrase
 * from toolsCountText, not a bare number, so no noun may follow it. The saved texts have separate
 * keys for none, one and several because the verb changes too: '1 agent now uses', but '2 agents
 * now use'. In the tools texts a tick means blocked, the reverse of a ticked agent, and
 * 'mcpAgents.toolsHint' is what tells the person so.
 */
export const texts = defineTexts({
  de: {
    'mcpAgents.agents': 'Agents',
    'mcpAgents.all': 'Alle',
    'mcpAgents.apply': 'Übernehmen',
    'mcpAgents.fresh':
      'Agents auf Claude Code oder Codex beginnen danach eine frische Sitzung, damit sie die neuen Werkzeuge kennen. Der Verlauf bleibt.',
    'mcpAgents.intro': 'Ausgewählte Agents können die Werkzeuge von {name} ab ihrem nächsten Lauf nutzen.',
    'mcpAgents.introAfter':
      '{name} ist verbunden ({tools}). Ausgewählte Agents können die Werkzeuge ab ihrem nächsten Lauf nutzen.',
    'mcpAgents.later': 'Später',
    'mcpAgents.loadFailed': 'Agents konnten nicht geladen werden',
    'mcpAgents.noAgents':
      'Hier gibt es noch keinen Agent. Wenn du einen anlegst, ist {name} für ihn gleich eingeschaltet.',
    'mcpAgents.none': 'Keiner',
    'mcpAgents.onlyOwn':
      'Nur deine eigenen Agents können ihn nutzen. Die Anmeldung gehört dir. Darum stehen Agents anderer Mitglieder nicht in der Liste.',
    'mcpAgents.picked': '{n} von {total} ausgewählt',
    'mcpAgents.saved0': 'Kein Agent nutzt {name} mehr',
    'mcpAgents.saved1': '1 Agent nutzt jetzt {name}',
    'mcpAgents.savedN': '{n} Agents nutzen jetzt {name}',
    'mcpAgents.saveFailed': 'Zuordnung nicht gespeichert',
    'mcpAgents.title': 'Welche Agents dürfen {name} nutzen?',
    'mcpAgents.tools': 'Werkzeuge ansehen',
    'mcpAgents.toolsHint':
      'Angekreuzte Werkzeuge sind gesperrt, keiner der ausgewählten Agents kann sie nutzen.',
    'mcpAgents.toolsMixed':
      'Die Agents haben verschiedene Sperren. Wenn du hier etwas änderst, gilt die Liste für alle ausgewählten.',
    'mods.toolsAll': 'Alle {n} erlaubt',
    'mods.toolsAll1': '1 erlaubt',
    'mods.toolsBlocked': '{n} gesperrt',
  },
  en: {
    'mcpAgents.agents': 'Agents',
    'mcpAgents.all': 'All',
    'mcpAgents.apply': 'Apply',
    'mcpAgents.fresh':
      'Agents on Claude Code or Codex then start a fresh session so they know the new tools. The history stays.',
    'mcpAgents.intro': 'Selected agents can use the tools of {name} from their next run.',
    'mcpAgents.introAfter':
      '{name} is connected ({tools}). Selected agents can use its tools from their next run.',
    'mcpAgents.later': 'Later',
    'mcpAgents.loadFailed': 'Agents could not be loaded',
    'mcpAgents.noAgents':
      'There is no agent here yet. When you create one, {name} is switched on for it right away.',
    'mcpAgents.none': 'None',
    'mcpAgents.onlyOwn':
      'Only your own agents can use it. The sign-in is yours. That is why agents of other members are not listed.',
    'mcpAgents.picked': '{n} of {total} selected',
    'mcpAgents.saved0': 'No agent uses {name} now',
    'mcpAgents.saved1': '1 agent now uses {name}',
    'mcpAgents.savedN': '{n} agents now use {name}',
    'mcpAgents.saveFailed': 'Assignment not saved',
    'mcpAgents.title': 'Which agents may use {name}?',
    'mcpAgents.tools': 'View tools',
    'mcpAgents.toolsHint': 'Checked tools are blocked, none of the selected agents can use them.',
    'mcpAgents.toolsMixed':
      'The agents have different blocks. If you change anything here, the list applies to all selected agents.',
    'mods.toolsAll': 'All {n} allowed',
    'mods.toolsAll1': '1 allowed',
    'mods.toolsBlocked': '{n} blocked',
  },
});

/**
 * Merges the keys into the catalog's Texts interface. They are derived from the object above, so a
 * key added there needs no second entry here.
 */
declare module '@/lib/texts/catalog' {
  // Has no members of its own: Keys turns the type of the texts into them.
  interface Texts extends Keys<typeof texts> {}
}
