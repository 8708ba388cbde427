/**
 * Holds the German and English texts for counts of threads and messages, with separate keys for
 * the number one.
 */
export const texts = {
  de: {
    'labels.threads1': '1 Thread',
    'labels.threads': '{n} Threads',
    'labels.messages1': '1 Nachricht',
    'labels.messages': '{n} Nachrichten',
  },
  en: {
    'labels.threads1': '1 thread',
    'labels.threads': '{n} threads',
    'labels.messages1': '1 message',
    'labels.messages': '{n} messages',
  },
};
