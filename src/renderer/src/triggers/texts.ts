/*
 * Defines the German and English texts for schedules, run sources and triggers, and adds their
 * keys to the types of the text catalog. `runSourceLabel` builds its keys at run time from
 * `run.source.` and the source, so a search for a full key doesn't find that use. A source without
 * an entry here is shown as its raw name.
 */
import { defineTexts, type Keys } from '@/lib/texts/catalog';

/**
 * Both languages have the same keys and the same placeholders in braces, such as `{day}` and
 * `{time}`. A placeholder renamed in one language would no longer fit the values that callers pass
 * for both.
 */
export const texts = defineTexts({
  de: {
    'cron.daily8': 'Täglich 8 Uhr',
    'cron.dailyAt': 'Täglich {time} Uhr',
    'cron.every15': 'Alle 15 Min',
    'cron.every30': 'Alle 30 Min',
    'cron.everyN': 'Alle {n} Min',
    'cron.every1': 'Jede Minute',
    'cron.everyNh': 'Alle {n} Std',
    'cron.everyNh1': 'Jede Stunde',
    'cron.hourly': 'Stündlich',
    'cron.monday8': 'Montags 8 Uhr',
    'cron.weekdays9': 'Werktags 9 Uhr',
    'cron.weekdaysAt': 'Werktags {time} Uhr',
    'cron.weeklyAt': '{day} {time} Uhr',

    'run.source.delegation': 'Delegation',
    'run.source.mail': 'Mail',
    'run.source.manual': 'Manuell',
    'run.source.message': 'Nachricht',
    'run.source.module_event': 'Ereignis',
    'run.source.polling': 'Abfrage',
    'run.source.schedule': 'Zeitplan',

    'trigger.reminder': 'Erinnerung',
  },
  en: {
    'cron.daily8': 'Daily at 08:00',
    'cron.dailyAt': 'Daily at {time}',
    'cron.every15': 'Every 15 min',
    'cron.every30': 'Every 30 min',
    'cron.everyN': 'Every {n} min',
    'cron.every1': 'Every minute',
    'cron.everyNh': 'Every {n} h',
    'cron.everyNh1': 'Every hour',
    'cron.hourly': 'Hourly',
    'cron.monday8': 'Mondays at 08:00',
    'cron.weekdays9': 'Weekdays at 09:00',
    'cron.weekdaysAt': 'Weekdays at {time}',
    'cron.weeklyAt': '{day} at {time}',

    'run.source.delegation': 'Delegation',
    'run.source.mail': 'Mail',
    'run.source.manual': 'Manual',
    'run.source.message': 'Message',
    'run.source.module_event': 'Event',
    'run.source.polling': 'Polling',
    'run.source.schedule': 'Schedule',

    'trigger.reminder': 'Reminder',
  },
});

/**
 * Derives the keys from the object above, so there is no second list to keep in step.
 */
declare module '@/lib/texts/catalog' {
  interface Texts extends Keys<typeof texts> {}
}
