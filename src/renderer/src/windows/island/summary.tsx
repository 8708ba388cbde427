import { Icon } from 'bolm-ui/icon';
import { useCallback, useState } from 'react';
import { type OverlayLang, overlayText } from '../i18n-overlay';

const MOST_LINES = 3;
/** So many characters fit in a line of the panel. */
const LINE_CHARS = 56;

const linesOf = (summary: string): string[] =>
  summary
    .split(/\r?\n/)
    .map((line) => line.trim())
    .filter(Boolean);

/** The lines that are in sight at once; the others scroll. */
export const summaryLines = (summary: string): number =>
  Math.min(
    MOST_LINES,
    linesOf(summary).reduce((sum, line) => sum + Math.ceil(line.length / LINE_CHARS), 0),
  );

/** All that the person allows. A button stays at its end until they have reached it. */
export function SummaryText({ text, lang }: { text: string; lang: OverlayLang }) {
  const [box, setBox] = useState<HTMLElement | null>(null);
  const [more, setMore] = useState(false);
  const look = useCallback(() => {
    if (box) setMore(box.scrollTop + box.clientHeight < box.scrollHeight - 2);
  }, [box]);
  const attach = useCallback((element: HTMLElement | null) => {
    setBox(element);
    if (element) setMore(element.clientHeight < element.scrollHeight - 2);
  }, []);
  return (
    <div className="isl-summary">
      <div ref={attach} onScroll={look}>
        {linesOf(text).map((line, i) => (
          <p key={i}>{line}</p>
        ))}
      </div>
      {more && (
        <button
          type="button"
          className="isl-summary-more"
          aria-label={overlayText(lang, 'overlay.more')}
          onClick={(event) => {
            event.stopPropagation();
            box?.scrollBy({ top: box.clientHeight - 18 });
          }}
        >
          <Icon name="chevronDown" size={13} />
        </button>
      )}
    </div>
  );
}
