/*
 * Holds the German and English texts of the charts and registers them with the shared catalogue.
 * The call supplies the texts at run time, while the declaration at the end makes their keys known
 * to the type checker.
 */
import { defineTexts, type Keys } from '@/lib/texts/catalog';

/**
 * Both languages have the same keys and the same placeholders. A placeholder such as {change} must
 * keep its spelling in each, because it is filled in by name.
 */
export const texts = defineTexts({
  de: {
    'chart.changeVs': '{change} zu {x}',
    'chart.empty': 'Keine Werte zum Anzeigen',
    'chart.expand': 'Vollbild',
    'chart.export': 'Exportieren',
    'chart.exportCsv': 'Daten als CSV sichern',
    'chart.exportFailed': 'Export hat nicht geklappt',
    'chart.exportPng': 'Als PNG sichern',
    'chart.exportSvg': 'Als SVG sichern',
    'chart.keyboardHint':
      'Pfeiltasten wählen einen Wert, Esc hebt die Auswahl auf. Zum Zoomen auf der Achse ziehen, Doppelklick setzt den Zoom zurück.',
    'chart.legend': 'Legende: Serie ein- oder ausblenden',
    'chart.resetZoom': 'Zoom zurücksetzen',
    'chart.showChart': 'Als Diagramm zeigen',
    'chart.showTable': 'Als Tabelle zeigen',
    'chart.toggleView': 'Tabelle oder Diagramm zeigen',
    'chart.total': 'Summe',
  },
  en: {
    'chart.changeVs': '{change} vs {x}',
    'chart.empty': 'No values to show',
    'chart.expand': 'Full screen',
    'chart.export': 'Export',
    'chart.exportCsv': 'Save data as CSV',
    'chart.exportFailed': 'Export didn’t work',
    'chart.exportPng': 'Save as PNG',
    'chart.exportSvg': 'Save as SVG',
    'chart.keyboardHint':
      'Arrow keys pick a value, Esc clears it. Drag along the axis to zoom, double-click resets the zoom.',
    'chart.legend': 'Legend: show or hide a series',
    'chart.resetZoom': 'Reset zoom',
    'chart.showChart': 'Show as chart',
    'chart.showTable': 'Show as table',
    'chart.toggleView': 'Show table or chart',
    'chart.total': 'Total',
  },
});

/**
 * Merges the keys into the catalogue's interface, derived from the object above, so a new text
 * needs no second entry here.
 */
declare module '@/lib/texts/catalog' {
  interface Texts extends Keys<typeof texts> {}
}
