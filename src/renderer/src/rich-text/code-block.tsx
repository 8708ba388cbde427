/*
 * Shows code at once as plain text and colours it when the highlighter has arrived. The
 * highlighter is a separate module, requested once by the first block that subscribes and then
 * shared through module variables, so its arrival makes all subscribed blocks render again.
 * `CodeBlock` adds a bar with the language and a copy button around `PlainCodeBlock`, which also
 * works alone.
 */
import { cx } from 'bolm-ui/cx';
import { Icon } from 'bolm-ui/icon';
import { useEffect, useMemo, useRef, useState, useSyncExternalStore } from 'react';
import { translate } from '@/lib/texts/translate';

/**
 * `typeof import` is only a type and is erased, so it doesn't load the module early.
 */
type Highlight = typeof import('./highlight').highlight;

const COPIED_MS = 1500;

let highlighter: Highlight | null = null;
let requested = false;
const listeners = new Set<() => void>();

function subscribe(listener: () => void): () => void {
  listeners.add(listener);
  if (!requested) {
    requested = true;
    // Not retried: if loading fails, code is shown without colours.
    import('./highlight').then(
      (module) => {
        highlighter = module.highlight;
        // `highlighter` must be set before this, because React reads the snapshot again as soon as
        // a listener is called. The copy keeps the loop independent of listeners that come or go
        // meanwhile.
        for (const notify of [...listeners]) notify();
      },
      () => {},
    );
  }
  return () => listeners.delete(listener);
}

/** Loads the highlighter when the page shows its first code block. */
const useHighlighter = (): Highlight | null => useSyncExternalStore(subscribe, () => highlighter);

export function PlainCodeBlock({
  language,
  code,
  className,
}: {
  language?: string | null;
  code: string;
  className?: string;
}) {
  const colour = useHighlighter();
  // Without a language, or while the highlighter is missing, the code itself is the content.
  const content = useMemo(
    () => (colour && language ? colour(language, code) : code),
    [colour, language, code],
  );
  return (
    <pre className={cx('md-pre', 'bw-scroll', className)}>
      <code>{content}</code>
    </pre>
  );
}

function CopyCode({ code }: { code: string }) {
  const [done, setDone] = useState(false);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  // Stops a pending reset when the button is removed.
  useEffect(() => () => clearTimeout(timer.current), []);
  const copy = async () => {
    try {
      await navigator.clipboard.writeText(code);
    } catch {
      return;
    }
    // A second click restarts the full time: after clicks at 0 and 1000 ms, the check mark stays
    // until about 2500 ms instead of vanishing at 1500.
    clearTimeout(timer.current);
    setDone(true);
    timer.current = setTimeout(() => setDone(false), COPIED_MS);
  };
  const label = translate(done ? 'md.copied' : 'md.copy');
  return (
    <button
      type="button"
      className="md-code-copy"
      title={label}
      aria-label={label}
      data-done={done || undefined}
      onClick={copy}
    >
      <Icon name={done ? 'check' : 'copy'} size={14} />
    </button>
  );
}

export function CodeBlock({ language, code }: { language?: string | null; code: string }) {
  return (
    <div className="md-code">
      <div className="md-code-bar">
        {language ? <span className="md-code-lang" data-language={language} /> : null}
        <CopyCode code={code} />
      </div>
      <PlainCodeBlock language={language} code={code} />
    </div>
  );
}
