/*
 * Holds the set sentences that agents say in a call, in seven languages. Greetings and
 * introductions are templates into which the agent's name is put, while the fillers are complete
 * sentences. Nothing here remembers what was said: the caller of `pickFiller` passes the last
 * phrase so that it isn't repeated at once.
 */
import type { VoiceLanguage } from '../voice-languages';

interface Phrases {
  /**
   * This and `intro` may contain `{name}` only once, because `replace` with a string changes just
   * the first occurrence. The name is inserted by a function, so that a `$` in it has no special
   * meaning.
   */
  greeting: string;
  intro: string;
  /**
   * Needs at least two different phrases: with a single one, nothing would be left to pick after
   * it was said.
   */
  fillers: readonly string[];
}

const PHRASES: Record<VoiceLanguage, Phrases> = {
  de: {
    greeting: 'Hallo, ich bin {name}.',
    intro: 'Hier ist {name}.',
    fillers: [
      'Moment, ich schau kurz nach.',
      'Einen Augenblick.',
      'Alles klar, gib mir eine Sekunde.',
      'Okay, ich kümmere mich drum.',
      'Gute Frage, einen Moment.',
    ],
  },
  en: {
    greeting: 'Hello, I am {name}.',
    intro: '{name} here.',
    fillers: [
      'One moment, let me check.',
      'Just a second.',
      'Alright, give me a second.',
      'Okay, I am on it.',
      'Good question, one moment.',
    ],
  },
  fr: {
    greeting: 'Bonjour, je suis {name}.',
    intro: 'Ici {name}.',
    fillers: [
      'Un instant, je regarde.',
      'Une seconde.',
      'D’accord, laisse-moi une seconde.',
      'OK, je m’en occupe.',
      'Bonne question, un instant.',
    ],
  },
  es: {
    greeting: 'Hola, soy {name}.',
    intro: 'Aquí {name}.',
    fillers: [
      'Un momento, lo miro.',
      'Un segundo.',
      'Vale, dame un segundo.',
      'De acuerdo, me pongo con ello.',
      'Buena pregunta, un momento.',
    ],
  },
  it: {
    greeting: 'Ciao, sono {name}.',
    intro: 'Qui {name}.',
    fillers: [
      'Un attimo, controllo subito.',
      'Un secondo.',
      'Va bene, dammi un secondo.',
      'Ok, me ne occupo io.',
      'Bella domanda, un attimo.',
    ],
  },
  pt: {
    greeting: 'Olá, eu sou {name}.',
    intro: 'Aqui é {name}.',
    fillers: [
      'Um momento, vou ver.',
      'Só um segundo.',
      'Certo, dá-me um segundo.',
      'Está bem, eu trato disso.',
      'Boa pergunta, um momento.',
    ],
  },
  nl: {
    greeting: 'Hallo, ik ben {name}.',
    intro: 'Met {name}.',
    fillers: [
      'Momentje, ik kijk even.',
      'Eén ogenblik.',
      'Oké, geef me een seconde.',
      'Goed, ik ga ermee aan de slag.',
      'Goede vraag, momentje.',
    ],
  },
};

/** Returns what an agent says when a call begins. */
export const callGreeting = (name: string, language: VoiceLanguage): string =>
  PHRASES[language].greeting.replace('{name}', () => name.trim() || 'Zavi');

/** Returns the words with which an agent introduces itself in a call with several agents. */
export const callIntro = (name: string, language: VoiceLanguage): string =>
  PHRASES[language].intro.replace('{name}', () => name);

export const fillersOf = (language: VoiceLanguage): readonly string[] => PHRASES[language].fillers;

/** Returns a phrase that an agent says while it works, other than the last one. */
export function pickFiller(language: VoiceLanguage, last: string | null, random = Math.random): string {
  // Null, or a phrase from another language, excludes nothing. Otherwise four of the five phrases
  // remain.
  const choice = fillersOf(language).filter((filler) => filler !== last);
  // With four phrases left, 0.6 gives index 2. `Math.random` stays below 1, but another `random`
  // that returns exactly 1 would give index 4, which is limited to 3.
  return choice[Math.min(choice.length - 1, Math.floor(random() * choice.length))]!;
}
