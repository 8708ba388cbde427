const COLORS = ['#e0795b', '#5bb8e0', '#b38be0', '#5bc0a8', '#e0b25b', '#e05b8f', '#7f9be0', '#8fbf5b'];

/** Returns the colour of a topic's label. The same label has the same colour everywhere. */
export function topicColor(label: string): string {
  let hash = 0;
  for (const letter of label.trim().toLowerCase()) hash = (Math.imul(hash, 31) + letter.charCodeAt(0)) >>> 0;
  return COLORS[hash % COLORS.length]!;
}
