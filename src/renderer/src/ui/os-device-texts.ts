/*
 * Defines the German and English phrases that say on which kind of device something happened, and
 * adds their keys to the catalog's types.
 */
import { defineTexts, type Keys } from '@/lib/texts/catalog';

export const texts = defineTexts({
  de: {
    'osApproval.device.android': 'auf dem Android-Gerät',
    'osApproval.device.iphone': 'auf dem iPhone',
    'osApproval.device.mac': 'am Mac',
    'osApproval.device.mac@win': 'am Computer',
    'osApproval.device.web': 'im Web',
    'osApproval.device.windows': 'am Windows-Computer',
  },
  en: {
    'osApproval.device.android': 'on the Android device',
    'osApproval.device.iphone': 'on the iPhone',
    'osApproval.device.mac': 'on the Mac',
    'osApproval.device.mac@win': 'on the computer',
    'osApproval.device.web': 'on the web',
    'osApproval.device.windows': 'on the Windows computer',
  },
});

/**
 * Must be an interface, because a type alias can't merge with the one in the catalog. The keys
 * come from `texts`, so a new phrase needs no change here.
 */
declare module '@/lib/texts/catalog' {
  interface Texts extends Keys<typeof texts> {}
}
