import { kitLanguage } from 'bolm-ui/language';

/** Returns sample text in the current language. */
export const say = (de: string, en: string): string => (kitLanguage() === 'de' ? de : en);
