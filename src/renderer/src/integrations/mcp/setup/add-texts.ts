/*
 * Adds the German and English texts of the add dialog to the text catalog. The dialog imports the
 * module for this effect alone, and the declaration at the end makes the same keys known to the
 * type checker.
 */
import { defineTexts, type Keys } from '@/lib/texts/catalog';

/**
 * Both languages carry the same keys. The part after `mcp.detect.` has to match a value of
 * `McpAuth`, because the dialog builds the key from the probe's `auth`. Keys ending in `1` hold
 * the singular, so they contain no `{n}`.
 */
export const texts = defineTexts({
  de: {
    'mcp.addIntro':
      'Zavi fragt den Server, ob er eine Anmeldung braucht, und übernimmt Name, Werkzeuge und Logo.',
    'mcp.addTitle': 'Eigenen MCP-Server verbinden',
    'mcp.connectedTitle': '{name} ist verbunden',
    'mcp.detect.header': 'Braucht ein Token (API-Schlüssel)',
    'mcp.detect.none': 'Offen erreichbar · {n} Werkzeuge',
    'mcp.detect.none1': 'Offen erreichbar · 1 Werkzeug',
    'mcp.detect.oauth': 'OAuth-Anmeldung im Browser',
    'mcp.doneHint':
      'Schalte den Server unter „Module“ für einen Agent ein. Einzelne Werkzeuge lassen sich dort sperren.',
    'mcp.headerValue': 'Token',
    'mcp.name': 'Name',
    'mcp.sse': 'älteres SSE',
    'mcp.tools1': '1 Werkzeug',
    'mcp.toolsFound': '{n} Werkzeuge',
    'mcp.url': 'Server-URL',
    'mcp.urlHint': 'Streamable HTTP (z. B. …/mcp) oder SSE (…/sse). Nur https.',
  },
  en: {
    'mcp.addIntro': 'Zavi asks the server whether it needs a sign-in and picks up name, tools and logo.',
    'mcp.addTitle': 'Connect a custom MCP server',
    'mcp.connectedTitle': '{name} is connected',
    'mcp.detect.header': 'Needs a token (API key)',
    'mcp.detect.none': 'Openly reachable · {n} tools',
    'mcp.detect.none1': 'Openly reachable · 1 tool',
    'mcp.detect.oauth': 'OAuth sign-in in the browser',
    'mcp.doneHint': 'Turn the server on for an agent under “Modules”. Single tools can be blocked there.',
    'mcp.headerValue': 'Token',
    'mcp.name': 'Name',
    'mcp.sse': 'legacy SSE',
    'mcp.tools1': '1 tool',
    'mcp.toolsFound': '{n} tools',
    'mcp.url': 'Server URL',
    'mcp.urlHint': 'Streamable HTTP (e.g. …/mcp) or SSE (…/sse). https only.',
  },
});

/**
 * Merges the keys into the catalog's `Texts` interface. They are derived from `texts`, so a new
 * entry above needs no change here.
 */
declare module '@/lib/texts/catalog' {
  interface Texts extends Keys<typeof texts> {}
}
