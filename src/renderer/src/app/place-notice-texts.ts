/*
 * Defines the German and English wording of the notices about lost, new and unreachable places,
 * and adds the keys to the catalog's type. The module that shows the notices imports this one just
 * for that effect.
 */
import { defineTexts, type Keys } from '@/lib/texts/catalog';

/**
 * Callers name `moves.gone` and pass the count as `n`. The key ending in 1 has the singular verb
 * for a single name.
 */
export const texts = defineTexts({
  de: {
    'moves.dmFailed': 'Das Gespräch mit {name} ließ sich nicht öffnen',
    'moves.dmFailedNameless': 'Das Gespräch ließ sich nicht öffnen',
    'moves.goThere': 'Wechseln',
    'moves.gone': '{names} sind nicht mehr da',
    'moves.gone1': '{names} ist nicht mehr da',
    'moves.lastOrgLost': 'Du hast keinen Zugriff mehr auf die Organisation, in der du zuletzt warst',
    'moves.orgLost': 'Du hast keinen Zugriff mehr auf „{name}“',
    'moves.orgReady': '„{name}“ ist angelegt',
  },
  en: {
    'moves.dmFailed': 'The conversation with {name} could not be opened',
    'moves.dmFailedNameless': 'The conversation could not be opened',
    'moves.goThere': 'Switch',
    'moves.gone': '{names} are no longer here',
    'moves.gone1': '{names} is no longer here',
    'moves.lastOrgLost': 'You no longer have access to the organization you were in',
    'moves.orgLost': 'You no longer have access to “{name}”',
    'moves.orgReady': '“{name}” was created',
  },
});

declare module '@/lib/texts/catalog' {
  interface Texts extends Keys<typeof texts> {}
}
