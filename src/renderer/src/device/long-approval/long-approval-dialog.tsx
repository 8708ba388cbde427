import type { LongApproval } from '@shared/bolm-bridge';
import { ConsentButton } from 'bolm-ui/consent-button';
import { Dialog } from 'bolm-ui/dialog';
import { useEffect, useRef, useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { useTickingNow } from '@/runs/clock';
import { NumberedLines } from './numbered-lines';
import { useIgnoreAccidentalKeys } from './use-ignore-accidental-keys';
import './texts';
import './long-approval.css';

const LINE_PX = 18;
/** A click this soon after another one doesn't allow the action, because it was probably meant to scroll the text. */
const IN_A_ROW_MS = 1000;

/** A component of its own, so that the long text isn't rendered again every second. */
function TimeLeft({ expiresAt }: { expiresAt: number }) {
  const seconds = Math.max(0, Math.ceil((expiresAt - useTickingNow(true)) / 1000));
  const time = `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`;
  return <span className="long-approval-time">{translate('longApproval.autoDeny', { time })}</span>;
}

/**
 * Tracks whether the end of a text has been visible. At first, the browser lays out only nearby lines, so the end may
 * appear too early. Once it appears, all lines are laid out, and it counts only if it is visible after that.
 */
function useEndSeen() {
  const page = useRef<HTMLDivElement>(null);
  const end = useRef<HTMLDivElement>(null);
  const [laidOut, setLaidOut] = useState(false);
  const [seen, setSeen] = useState(false);
  useEffect(() => {
    const setReached = laidOut ? setSeen : setLaidOut;
    const observer = new IntersectionObserver(
      (entries) => {
        if (entries.at(-1)?.isIntersecting) setReached(true);
      },
      { root: page.current },
    );
    observer.observe(end.current!);
    return () => observer.disconnect();
  }, [laidOut]);
  return { page, end, laidOut, seen };
}

/** Tracks whether the latest click quickly followed another one. Clicks that the buttons ignore count too. */
function useClicksInARow() {
  const last = useRef({ at: Number.NEGATIVE_INFINITY, inARow: false });
  const hear = ({ timeStamp: at }: { timeStamp: number }) => {
    last.current = { at, inARow: at - last.current.at < IN_A_ROW_MS };
  };
  return [hear, () => last.current.inARow] as const;
}

interface LongApprovalDialogProps {
  approval: LongApproval;
  onAnswer: (allow: boolean) => void;
}

/** Asks about an action with a long text. The main button only scrolls until the text's end has been visible. */
export function LongApprovalDialog({ approval, onAnswer }: LongApprovalDialogProps) {
  const { title, facts, label, lines, count, expiresAt } = approval;
  const { page, end, laidOut, seen } = useEndSeen();
  useIgnoreAccidentalKeys();
  const answers = useRef<HTMLDivElement>(null);
  const [hearClick, isInARow] = useClicksInARow();
  const decline = () => onAnswer(false);
  const allow = () => isInARow() || onAnswer(true);
  const readOn = () => page.current?.scrollBy({ top: page.current.clientHeight - 2 * LINE_PX });
  return (
    <Dialog
      className="long-approval"
      size="lg"
      title={title}
      dismissible={false}
      onClose={decline}
      // Clicks "Decline", which ignores the key if it was pressed too early to be meant for this question.
      onEscapeKeyDown={() => answers.current?.querySelector('button')?.click()}
      footerStart={<TimeLeft expiresAt={expiresAt} />}
      footer={
        <div ref={answers} className="long-approval-answers" onClickCapture={hearClick}>
          <ConsentButton onClick={decline}>{translate('longApproval.deny')}</ConsentButton>
          <ConsentButton about={String(seen)} variant="primary" onClick={seen ? allow : readOn}>
            {translate(seen ? 'longApproval.allow' : 'longApproval.readOn')}
          </ConsentButton>
        </div>
      }
    >
      <section
        ref={page}
        className="long-approval-page bw-scroll"
        aria-label={label || title}
        // biome-ignore lint/a11y/noNoninteractiveTabindex: needs the focus to scroll by keyboard
        tabIndex={0}
        data-autofocus
        data-laid-out={laidOut || undefined}
      >
        {facts.map((fact) => (
          <p key={fact}>{fact}</p>
        ))}
        {lines.length > 0 && <NumberedLines label={label} lines={lines} count={count} />}
        <div ref={end} className="long-approval-end" />
      </section>
    </Dialog>
  );
}
