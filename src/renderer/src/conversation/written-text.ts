/** Neither cards nor notes: nobody wrote those. */
const WRITTEN = ':scope > .md, :scope > .msg-unheard > .md';

/** The words of a message as they are shown, with their lines and paragraphs. */
export const writtenText = (body: HTMLElement | null): string =>
  [...(body?.querySelectorAll<HTMLElement>(WRITTEN) ?? [])]
    // biome-ignore lint/performance/useDomNodeTextContent: it would run the lines together
    .map((part) => part.innerText.trim())
    .filter(Boolean)
    .join('\n\n');
