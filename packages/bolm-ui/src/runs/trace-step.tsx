/*
 * Draws one item of a run's trace as a list row. `TraceStepRow` chooses the form by the item's
 * type and leaves tool calls to `ToolStep`, which adds a duration and a result that can be
 * unfolded. Both take the time, the icons and the text rendering from `TraceContext`. Whether a
 * result is unfolded is kept in its own row.
 */
import { use, useId, useState } from 'react';
import { cx } from '../cx';
import { formatDuration } from '../format';
import { Icon, type IconName } from '../icon';
import { Spinner } from '../spinner';
import { ErrorBox } from '../tools/error-box';
import type { ToolItem, TraceItem } from './trace';
import { TraceContext } from './trace-context';

/** The duration of shorter steps isn't shown. */
const WORTH_TELLING_MS = 1000;

/**
 * The first match counts, so the order matters: `read_email` gets the mail icon, because `mail` is
 * tested before `read`.
 */
const TOOL_ICONS: readonly [RegExp, IconName][] = [
  [/search|find|query/, 'search'],
  [/browser|web|fetch|navigate/, 'globe'],
  [/shell|run|exec|command/, 'terminal'],
  [/code/, 'code'],
  [/mail|send/, 'mail'],
  [/write|create|edit|draft/, 'edit'],
  [/read|get|list|file/, 'file'],
];
/**
 * Tests the whole name, including a module in front: `mail.list_threads` gets the mail icon.
 */
const toolIcon = (tool: string): IconName =>
  TOOL_ICONS.find(([name]) => name.test(tool.toLowerCase()))?.[1] ?? 'bolt';

function ToolStep({ item }: { item: ToolItem }) {
  const context = use(TraceContext);
  const [open, setOpen] = useState(false);
  const details = useId();
  // Comes after the hooks, because React needs `useState` and `useId` to run in every render.
  if (!context) return null;
  const running = item.endedAt === undefined;
  // `ok` is undefined while a call runs, and also if the run ended without a result for it.
  // Neither counts as failed.
  const failed = item.ok === false;
  // A running step is measured up to `now`: started at 5000, it shows no duration at 5900 (900
  // ms), but does at 6200 (1200 ms).
  const length = (item.endedAt ?? context.now) - item.startedAt;
  const logo = item.module ? context.moduleIcon(item.module, 14) : null;
  const head = (
    <>
      <span className="bw-step-title">{item.title}</span>
      {length >= WORTH_TELLING_MS && <time>{formatDuration(length, context.lang)}</time>}
      {item.result && !failed && <Icon name={open ? 'chevronUp' : 'chevronDown'} size={12} />}
    </>
  );
  // A failed step shows its error at once and has no button. Otherwise a result is rendered only
  // while open, but its container stays in the page, so that `aria-controls` always points to an
  // existing element.
  return (
    <li className="bw-step" data-tone={failed ? 'error' : undefined} data-live={running || undefined}>
      <span className="bw-step-mark">
        {running ? <Spinner size={14} label="" /> : (logo ?? <Icon name={toolIcon(item.tool)} size={14} />)}
      </span>
      {item.result && !failed ? (
        <button
          type="button"
          className="bw-step-head"
          aria-expanded={open}
          aria-controls={details}
          onClick={() => setOpen(!open)}
        >
          {head}
        </button>
      ) : (
        <div className="bw-step-head">{head}</div>
      )}
      <div id={details} className="bw-step-more" hidden={!open && !failed}>
        {failed && item.result && <ErrorBox error={item.result} labels={context.errorLabels} />}
        {open && !failed && context.renderText(item.result, 'step')}
      </div>
    </li>
  );
}

/**
 * `expandThoughts` affects only thoughts: without it they are marked `data-short`.
 */
export function TraceStepRow({ item, expandThoughts }: { item: TraceItem; expandThoughts?: boolean }) {
  const context = use(TraceContext);
  if (!context) return null;
  if (item.type === 'tool') return <ToolStep item={item} />;
  if (item.type === 'thought') {
    return (
      <li className="bw-step bw-step-thought" data-short={!expandThoughts || undefined}>
        <span className="bw-step-mark">
          <Icon name="sparkle" size={14} />
        </span>
        <div>{context.renderText(item.text, 'thought')}</div>
      </li>
    );
  }
  // Only interjections and status notes get here. The constant keeps its non-null type inside the
  // click handler, which a check on `item.messageId` wouldn't ensure.
  const { messageId } = item;
  return (
    <li className={cx('bw-step', `bw-step-${item.type}`)}>
      <span className="bw-step-mark">
        <Icon name={item.type === 'interject' ? 'thread' : 'clock'} size={14} />
      </span>
      {messageId ? (
        <button type="button" className="bw-step-head" onClick={() => context.onOpenMessage(messageId)}>
          <span className="bw-step-title">{item.text}</span>
        </button>
      ) : (
        <div className="bw-step-head">{item.text}</div>
      )}
    </li>
  );
}
