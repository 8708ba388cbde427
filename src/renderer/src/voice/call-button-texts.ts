/*
 * Defines the call button's texts in German and English under the same keys. The declaration at
 * the end merges these keys into the catalog's `Texts`, so they need no second list.
 */
import { defineTexts, type Keys } from '@/lib/texts/catalog';

export const texts = defineTexts({
  de: {
    'voiceChat.backToCall': 'Zurück zum Anruf',
    'voiceChat.hangUp': 'Auflegen',
    'voiceChat.meetingHint': 'Anruf in #{name}',
    'voiceChat.openHint': 'Mit {name} sprechen',
    'voiceChat.threadHint': 'Im Thread sprechen',
  },
  en: {
    'voiceChat.backToCall': 'Back to the call',
    'voiceChat.hangUp': 'Hang up',
    'voiceChat.meetingHint': 'Call in #{name}',
    'voiceChat.openHint': 'Talk to {name}',
    'voiceChat.threadHint': 'Talk in this thread',
  },
});

declare module '@/lib/texts/catalog' {
  interface Texts extends Keys<typeof texts> {}
}
