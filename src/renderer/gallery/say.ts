import { kitLanguage } from 'bolm-ui/language';

/** Sample words, German and English. */
export const say = (de: string, en: string): string => (kitLanguage() === 'de' ? de : en);
