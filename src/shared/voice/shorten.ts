/** Cuts a text at `most` characters, or at the end of a sentence if there is one in the second half. */
export function shorten(text: string, most: number): string {
  if (text.length <= most) return text;
  const start = text.slice(0, most);
  const end = Math.max(...['. ', '! ', '? '].map((mark) => start.lastIndexOf(mark)));
  return end > most / 2 ? start.slice(0, end + 1) : `${start.trimEnd()} …`;
}
