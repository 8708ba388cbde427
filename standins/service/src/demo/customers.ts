/** Names in the demo's texts that count as personal details. */
export const customers = {
  people: [
    'Frau Holm',
    'Frau Petri',
    'Frau Petersen',
    'Clara Holm',
    'Anna Berg',
    'Mara Lind',
    'Oliver Grant',
  ],
  companies: ['Nordlicht GmbH', 'Amrum Optik', 'Harbour Paints', 'Nordlicht'],
  places: ['Hamburg', 'Lindenweg 4', 'Leeds'],
};
