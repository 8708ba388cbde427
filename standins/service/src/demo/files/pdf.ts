/** Creates an A4 page with a title and lines of text. Its standard font only has Latin letters. */
export function pdf(title: string, lines: readonly string[]): Buffer {
  // Brackets delimit strings in a PDF, so `(a)` has to become `\(a\)`. The euro sign is spelled
  // out because it doesn't exist in Latin-1, in which the file is written.
  const safe = (text: string) => text.replace(/[\\()]/g, '\\$&').replace(/€/g, 'EUR');
  const content = [
    'BT /F2 20 Tf 64 760 Td',
    `(${safe(title)}) Tj /F1 11 Tf 0 -36 Td 17 TL`,
    ...lines.map((line) => `(${safe(line)}) Tj T*`),
    'ET',
  ].join('\n');
  const font = (name: string) =>
    `<< /Type /Font /Subtype /Type1 /BaseFont /${name} /Encoding /WinAnsiEncoding >>`;
  // Objects refer to each other by their place in this list, counted from 1, so `5 0 R` is the
  // first font.
  const objects = [
    '<< /Type /Catalog /Pages 2 0 R >>',
    '<< /Type /Pages /Kids [3 0 R] /Count 1 >>',
    '<< /Type /Page /Parent 2 0 R /MediaBox [0 0 595 842] /Contents 4 0 R /Resources << /Font << /F1 5 0 R /F2 6 0 R >> >> >>',
    `<< /Length ${Buffer.byteLength(content, 'latin1')} >>\nstream\n${content}\nendstream`,
    font('Helvetica'),
    font('Helvetica-Bold'),
  ];
  let text = '%PDF-1.4\n';
  const places = objects.map((object, i) => {
    // Counts characters, which equal bytes because Latin-1 uses one byte for each. The first
    // object starts at 9, right after the header.
    const at = text.length;
    text += `${i + 1} 0 obj\n${object}\nendobj\n`;
    // Entries in this table must be exactly 20 bytes long, including the space before the line
    // break.
    return `${String(at).padStart(10, '0')} 00000 n \n`;
  });
  const start = text.length;
  // Also counts the free entry 0, so six objects give 7.
  const size = objects.length + 1;
  text += `xref\n0 ${size}\n0000000000 65535 f \n${places.join('')}`;
  text += `trailer\n<< /Size ${size} /Root 1 0 R >>\nstartxref\n${start}\n%%EOF\n`;
  return Buffer.from(text, 'latin1');
}
