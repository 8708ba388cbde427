import type { TextKey } from '@/lib/texts/catalog';
import type { RuntimeField } from '@/store/agents/runtimes';

interface RuntimeWords {
  name: TextKey;
  by: TextKey;
  start: TextKey;
  /** The menu entry for another way to connect the account. */
  alternative: TextKey;
  unavailable: TextKey;
  disconnect: { title: TextKey; text: TextKey; purge: TextKey; purgeHint: TextKey };
  states: Record<string, TextKey> & Record<'error' | 'not_connected' | 'starting', TextKey>;
}

/** The texts of each runtime's card. The cards are otherwise alike. */
export const RUNTIME_WORDS: Record<RuntimeField, RuntimeWords> = {
  claude: {
    name: 'settings.claude',
    by: 'rt.claudeBy',
    start: 'settings.claudeStart',
    alternative: 'settings.claudeAlt',
    unavailable: 'settings.claudeUnavailable',
    disconnect: {
      title: 'confirm.claudeTitle',
      text: 'confirm.claudeText',
      purge: 'settings.claudePurge',
      purgeHint: 'confirm.claudePurgeHint',
    },
    states: {
      not_connected: 'settings.claudeState.not_connected',
      starting: 'settings.claudeState.starting',
      awaiting_code: 'settings.claudeState.awaiting_code',
      connected: 'settings.claudeState.connected',
      error: 'settings.claudeState.error',
    },
  },
  codex: {
    name: 'settings.codex',
    by: 'rt.codexBy',
    start: 'settings.codexStart',
    alternative: 'settings.codexAlt',
    unavailable: 'settings.codexUnavailable',
    disconnect: {
      title: 'confirm.codexTitle',
      text: 'confirm.codexText',
      purge: 'settings.codexPurge',
      purgeHint: 'confirm.codexPurgeHint',
    },
    states: {
      not_connected: 'settings.codexState.not_connected',
      starting: 'settings.codexState.starting',
      awaiting_login: 'settings.codexState.awaiting_login',
      connected: 'settings.codexState.connected',
      error: 'settings.codexState.error',
    },
  },
};
