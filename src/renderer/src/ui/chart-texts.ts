import { defineTexts, type Keys } from '@/lib/texts/catalog';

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

    'tile.errorDecided': 'Diese Kachel ist schon beantwortet.',
    'tile.errorExpired': 'Diese Kachel ist abgelaufen.',
    'tile.errorGeneric': 'Das hat nicht geklappt. Versuche es noch einmal.',
    'tile.errorGone': 'Diese Kachel oder dieser Knopf ist nicht mehr da.',
    'tile.errorInput': 'Die Eingaben passen nicht. Prüfe die Felder und versuche es noch einmal.',
    'tile.errorNetwork': 'Keine Verbindung. Versuche es gleich noch einmal.',
    'tile.errorOwner': 'Das kann nur der Besitzer des Agents entscheiden.',
    'tile.errorTooFast': 'Einen Moment bitte, dann noch einmal.',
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

    'tile.errorDecided': 'This tile has already been answered.',
    'tile.errorExpired': 'This tile has expired.',
    'tile.errorGeneric': 'That didn’t work. Try again.',
    'tile.errorGone': 'This tile or button is no longer there.',
    'tile.errorInput': 'The inputs don’t fit. Check the fields and try again.',
    'tile.errorNetwork': 'No connection. Try again in a moment.',
    'tile.errorOwner': 'Only the agent’s owner can decide this.',
    'tile.errorTooFast': 'One moment, then try again.',
  },
});

declare module '@/lib/texts/catalog' {
  interface Texts extends Keys<typeof texts> {}
}
