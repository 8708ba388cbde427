/*
 * Draws failed runs as a list in which each row has one large button to open the run and two small
 * ones to restart or dismiss it. The rows come from the parent, and each button hands the row's
 * own `error` object back through a callback. Nothing is removed here, so a row stays until the
 * parent passes other `items`. The only state is the busy flag of each restart button.
 */
import { type ReactNode, useState } from 'react';
import { IconButton } from '../icon-button';
import type { KitLanguage } from '../language';
import { type RunErrorItem, runErrorReason } from './run-errors';
import './run-error-list.css';

/**
 * `satisfies` makes a missing language a type error but keeps the exact types, so `count` can
 * still be called as a function.
 */
export const runErrorTexts = {
  de: {
    restart: 'Neu starten',
    dismiss: 'Ausblenden',
    restartFailed: 'Neustart hat nicht geklappt',
    dismissFailed: 'Ausblenden hat nicht geklappt',
    // Only 1 takes the singular, so 0 gives "0 Läufe sind fehlgeschlagen".
    count: (n: number) => (n === 1 ? '1 Lauf ist fehlgeschlagen' : `${n} Läufe sind fehlgeschlagen`),
    stumbled: 'ist nicht fertig geworden',
  },
  en: {
    restart: 'Restart',
    dismiss: 'Dismiss',
    restartFailed: 'Couldn’t restart it',
    dismissFailed: 'Couldn’t dismiss it',
    count: (n: number) => (n === 1 ? '1 run failed' : `${n} runs failed`),
    stumbled: 'didn’t get it done',
  },
} satisfies Record<KitLanguage, unknown>;

interface RunErrorRow<Item extends RunErrorItem> {
  error: Item;
  name: string;
  avatar: ReactNode;
  /** Name of the conversation in which the run failed. Can be empty, like `root` (the subject) and `time`. */
  place: string;
  root: string;
  time: string;
}

interface RunErrorListProps<Item extends RunErrorItem> {
  items: readonly RunErrorRow<Item>[];
  language: KitLanguage;
  onOpen: (error: Item) => void;
  /** Must not reject. */
  onRestart: (error: Item) => Promise<unknown>;
  onDismiss: (error: Item) => void;
}

/**
 * Busy from the press until the promise settles. `finally` passes a rejection on and `void` drops
 * the promise, so a rejecting `restart` would end as an unhandled rejection.
 */
function RestartButton({ label, restart }: { label: string; restart: () => Promise<unknown> }) {
  const [busy, setBusy] = useState(false);
  const press = () => {
    setBusy(true);
    void restart().finally(() => setBusy(false));
  };
  return <IconButton icon="refresh" label={label} loading={busy} onClick={press} />;
}

/** Lists failed runs. The person can open, restart or dismiss each of them. */
export function RunErrorList<Item extends RunErrorItem>(props: RunErrorListProps<Item>) {
  const { items, language, onOpen, onRestart, onDismiss } = props;
  const texts = runErrorTexts[language];
  // Empty parts are filtered out before joining, so no separator is left over: `timeout` with an
  // empty place and the time "10:00" reads "It took too long · 10:00" in English.
  return (
    <ul className="bw-run-errors" aria-label={texts.count(items.length)}>
      {items.map(({ error, name, avatar, place, root, time }) => (
        <li key={error.run_id}>
          {avatar}
          <button type="button" className="bw-run-error" onClick={() => onOpen(error)}>
            <span>
              <b>{name}</b> {texts.stumbled}
            </span>
            <small>{[runErrorReason(error.error, language), place, time].filter(Boolean).join(' · ')}</small>
            {root && <small>{root}</small>}
          </button>
          <RestartButton label={texts.restart} restart={() => onRestart(error)} />
          <IconButton icon="x" label={texts.dismiss} onClick={() => onDismiss(error)} />
        </li>
      ))}
    </ul>
  );
}
