/*
 * Supplies the German and English wording for choosing an agent's runtime and switching its
 * workshop, and adds its keys to the shared `Texts` type.
 */
import { defineTexts, type Keys } from '@/lib/texts/catalog';

/**
 * The two languages need the same keys and the same `{name}` placeholder. In `ac.ai.lead` the page
 * fills it with the agent's name, in `ac.ai.now` with the runtime's, as in “Now thinks with
 * {name}”.
 */
export const texts = defineTexts({
  de: {
    'ac.ai.claude': 'Mit deinem Claude-Abo.',
    'ac.ai.claudeConnect': 'Claude-Abo erst verbinden.',
    'ac.ai.codex': 'Mit deinem ChatGPT-Abo.',
    'ac.ai.codexConnect': 'ChatGPT-Abo erst verbinden.',
    'ac.ai.connected': 'Verbunden.',
    'ac.ai.lead': 'Womit {name} denkt. Gilt ab dem nächsten Lauf.',
    'ac.ai.model': 'Modell',
    'ac.ai.notConnected': 'Erst verbinden.',
    'ac.ai.now': 'Denkt jetzt mit {name}',
    'ac.ai.workshop': 'Werkstatt',
    'ac.ai.wsOff': 'Werkstatt aus',
    'ac.ai.wsOn': 'Werkstatt an',
    'ac.ai.zavi': 'Eingebaut, ohne Konto.',

    'wizard.workshop': 'Werkstatt',
    'wizard.workshopDesc': 'Bash, Dateien und Web, Claude arbeitet in einer eigenen Umgebung.',
    'wizard.workshopDescCodex': 'Shell, Dateien und Web, Codex arbeitet in einer eigenen Umgebung.',
  },
  en: {
    'ac.ai.claude': 'With your Claude plan.',
    'ac.ai.claudeConnect': 'Connect your Claude plan first.',
    'ac.ai.codex': 'With your ChatGPT plan.',
    'ac.ai.codexConnect': 'Connect your ChatGPT plan first.',
    'ac.ai.connected': 'Connected.',
    'ac.ai.lead': 'What {name} thinks with. Applies from the next run.',
    'ac.ai.model': 'Model',
    'ac.ai.notConnected': 'Connect first.',
    'ac.ai.now': 'Now thinks with {name}',
    'ac.ai.workshop': 'Workshop',
    'ac.ai.wsOff': 'Workshop off',
    'ac.ai.wsOn': 'Workshop on',
    'ac.ai.zavi': 'Built in, no account.',

    'wizard.workshop': 'Workshop',
    'wizard.workshopDesc': 'Bash, files and web, Claude works in its own environment.',
    'wizard.workshopDescCodex': 'Shell, files and web, Codex works in its own environment.',
  },
});

declare module '@/lib/texts/catalog' {
  // Derived from the object above, so a key added there is known to the type checker without a
  // second entry here.
  interface Texts extends Keys<typeof texts> {}
}
