import { defineTexts, type Keys } from '@/lib/texts/catalog';

export const texts = defineTexts({
  de: {
    'privacy.type.custom': 'Sonstiges',
    'privacy.type.DATE_BIRTH': 'Geburtsdatum',
    'privacy.type.EMAIL': 'E-Mail-Adresse',
    'privacy.type.HEALTH': 'Gesundheitsangabe',
    'privacy.type.IBAN': 'Bankverbindung',
    'privacy.type.ID': 'Kennnummer',
    'privacy.type.LOC': 'Ort',
    'privacy.type.ORG': 'Organisation',
    'privacy.type.PER': 'Person',
    'privacy.type.PHONE': 'Telefonnummer',
    'privacy.type.PRD': 'Produkt',
  },
  en: {
    'privacy.type.custom': 'Other',
    'privacy.type.DATE_BIRTH': 'Date of birth',
    'privacy.type.EMAIL': 'Email address',
    'privacy.type.HEALTH': 'Health information',
    'privacy.type.IBAN': 'Bank details',
    'privacy.type.ID': 'ID number',
    'privacy.type.LOC': 'Place',
    'privacy.type.ORG': 'Organization',
    'privacy.type.PER': 'Person',
    'privacy.type.PHONE': 'Phone number',
    'privacy.type.PRD': 'Product',
  },
});

declare module '@/lib/texts/catalog' {
  interface Texts extends Keys<typeof texts> {}
}
