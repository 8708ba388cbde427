/*
 * Holds one greeting per voice language and inserts the agent's name. A replacer function keeps
 * `$&` in a name literal; a blank name becomes Zavi.
 */
import type { VoiceLanguage } from './voice-languages';

const GREETINGS: Record<VoiceLanguage, string> = {
  de: 'Hallo, ich bin {name}.',
  en: 'Hello, I am {name}.',
  fr: 'Bonjour, je suis {name}.',
  es: 'Hola, soy {name}.',
  it: 'Ciao, sono {name}.',
  pt: 'Olá, eu sou {name}.',
  nl: 'Hallo, ik ben {name}.',
};

/** What an agent says when a call begins. */
export const callGreeting = (name: string, language: VoiceLanguage): string =>
  GREETINGS[language].replace('{name}', () => name.trim() || 'Zavi');
