/*
 * Holds the German and English wording of the appearance settings, from palette names to the hints
 * about motion. The page loads it with a bare import, which is enough to run `defineTexts`, and
 * the type declaration at the end makes the keys known to the catalogue. Some keys are put
 * together from a palette id at run time, so searching for the full key does not find each use.
 */
import { defineTexts, type Keys } from '@/lib/texts/catalog';

/**
 * Both languages carry the same keys. A palette needs a name and a tag in each of them: for the id
 * `sand` the page looks up `appearance.name.sand` and `appearance.tag.sand`. Ids are keys and not
 * wording, so `daemmerung` stays as it is in the English part and reads Dusk. The letters of the
 * font keys don't match their labels either: `font.m` is the default and `font.l`, one step up,
 * reads Medium. `font.m` also labels the shortcut hint for `0`, so its wording has to fit both
 * places.
 */
export const texts = defineTexts({
  de: {
    'appearance.bigger': 'größer',
    'appearance.name.daemmerung': 'Dämmerung',
    'appearance.name.graphit': 'Graphit',
    'appearance.name.kreide': 'Kreide',
    'appearance.name.mitternacht': 'Mitternacht',
    'appearance.name.mono': 'Schwarz-Weiß',
    'appearance.name.sand': 'Sand',
    'appearance.sample': 'So liest sich eine Nachricht in deinen Chats.',
    'appearance.smaller': 'kleiner',
    'appearance.sub': 'Wie Zavi Bolm auf diesem Gerät aussieht. Jede Wahl gilt sofort.',
    'appearance.systemNowDark': 'Folgt dem System, gerade dunkel.',
    'appearance.systemNowLight': 'Folgt dem System, gerade hell.',
    'appearance.tag.daemmerung': 'Grau mit einem Hauch Abendlicht, Violett als einzige Signalfarbe.',
    'appearance.tag.graphit': 'Kühles Neutralgrau, ein Kobaltblau als einzige Signalfarbe.',
    'appearance.tag.kreide':
      'Hell und luftig: fast nur Weiß, Haarlinien und Tinte; Himbeere nur für Erwähnungen.',
    'appearance.tag.mitternacht': 'Tiefes Blauschwarz für die Nachtschicht, Limette als lebendiges Signal.',
    'appearance.tag.mono': 'Nur Schwarz, Weiß und Grau. Bunt sind allein die Katzen.',
    'appearance.tag.sand': 'Warmes Papier und Sandtöne, gebrannter Ton als einzige Signalfarbe.',
    'appearance.view': 'Ansicht',

    'font.l': 'Mittel',
    'font.m': 'Standard',
    'font.s': 'Klein',
    'font.xl': 'Groß',
    'font.xxl': 'Sehr groß',

    'settings.fontSize': 'Schriftgröße',
    'settings.mode': 'Hell oder dunkel',
    'settings.motion': 'Bewegung',
    'settings.motionLively': 'Lebendig',
    'settings.motionLivelyHint': 'Die Katzen deiner Agents bewegen sich immer.',
    'settings.motionPerformance': 'Sparsam',
    'settings.motionPerformanceHint':
      'Die Katzen bewegen sich nur, wenn ein Agent arbeitet oder spricht oder du mit dem Zeiger darüber bist. Spart Rechenleistung und Grafikspeicher.',
    'settings.motionSystemHint':
      'Dein System reduziert Bewegung („Bewegung reduzieren“). Solange das an ist, stehen die Katzen still, egal was hier gewählt ist.',
    'settings.palette': 'Farbrichtung',
    'settings.themeDark': 'Dunkel',
    'settings.themeLight': 'Hell',
    'settings.themeSystem': 'System',
  },
  en: {
    'appearance.bigger': 'larger',
    'appearance.name.daemmerung': 'Dusk',
    'appearance.name.graphit': 'Graphite',
    'appearance.name.kreide': 'Chalk',
    'appearance.name.mitternacht': 'Midnight',
    'appearance.name.mono': 'Black & White',
    'appearance.name.sand': 'Sand',
    'appearance.sample': 'This is how a message reads in your chats.',
    'appearance.smaller': 'smaller',
    'appearance.sub': 'How Zavi Bolm looks on this device. Every choice applies right away.',
    'appearance.systemNowDark': 'Follows your system, dark right now.',
    'appearance.systemNowLight': 'Follows your system, light right now.',
    'appearance.tag.daemmerung': 'Grey with a touch of evening light, violet as the only signal colour.',
    'appearance.tag.graphit': 'Cool neutral grey with cobalt blue as the only signal colour.',
    'appearance.tag.kreide':
      'Light and airy: almost only white, hairlines and ink; raspberry just for mentions.',
    'appearance.tag.mitternacht': 'Deep blue-black for the night shift, lime as a lively signal.',
    'appearance.tag.mono': 'Only black, white and grey. The cats bring the only colour.',
    'appearance.tag.sand': 'Warm paper and sand tones, burnt clay as the only signal colour.',
    'appearance.view': 'View',

    'font.l': 'Medium',
    'font.m': 'Default',
    'font.s': 'Small',
    'font.xl': 'Large',
    'font.xxl': 'Very large',

    'settings.fontSize': 'Font size',
    'settings.mode': 'Light or dark',
    'settings.motion': 'Motion',
    'settings.motionLively': 'Lively',
    'settings.motionLivelyHint': 'Your agents’ cats are always moving.',
    'settings.motionPerformance': 'Efficient',
    'settings.motionPerformanceHint':
      'The cats only move while an agent is working or talking, or when your pointer is over them. Saves processing power and graphics memory.',
    'settings.motionSystemHint':
      'Your system reduces motion (“Reduce motion”). While that is on, the cats stay still whatever you choose here.',
    'settings.palette': 'Colour direction',
    'settings.themeDark': 'Dark',
    'settings.themeLight': 'Light',
    'settings.themeSystem': 'System',
  },
});

/**
 * Declaration merging: this extends the existing `Texts` interface and has no effect at run time.
 * The path must name the module that declares the interface, or the keys would not reach it.
 */
declare module '@/lib/texts/catalog' {
  // The body stays empty because the members come from the type of `texts`. A key added above is
  // picked up without a change here.
  interface Texts extends Keys<typeof texts> {}
}
