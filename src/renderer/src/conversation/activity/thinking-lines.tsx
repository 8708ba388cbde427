/*
 * Renders the activity lines inside one status region, so that screen readers announce new
 * sentences. ThinkingLines decides which line gets the screen button and passes everything else on
 * to each Line. A Line takes its moving parts, the verb and the elapsed time, from the now it is
 * given and keeps no clock or state of its own, so the parent must render again for them to
 * advance. Both moving parts are hidden from announcements.
 */
import { Icon } from 'bolm-ui/icon';
import { IconButton } from 'bolm-ui/icon-button';
import { repeatAnimations } from 'bolm-ui/repeat-animations';
import { moodOfPhase } from 'bolm-ui/runs/sentences';
import { isOpenTrace, type RunTrace } from 'bolm-ui/runs/trace';
import type { CSSProperties, ReactNode } from 'react';
import { currentLang, translate } from '@/lib/texts/translate';
import { AgentAvatar } from '@/ui/agent-avatar';
import { agentColor } from '@/ui/agent-color';
import { useKnownAgents } from '@/ui/known-agents';
import { type ActivityLine, elapsedText } from './activity-model';
import { activityWords, isThinking } from './thinking-verb';
import './thinking-lines.css';

interface ThinkingLinesProps {
  items: readonly ActivityLine[];
  now: number;
  onOpen: (runId: string) => void;
  /** The button that shows an agent's cloud screen, for the line of this run, or for the first line if it has none. */
  screen?: { runId: string; node: ReactNode };
  /**
   * Without this no line has a stop button; with it, show decides for each run.
   */
  stop?: { show: (run: RunTrace) => boolean; onStop: (run: RunTrace) => void };
  /** Rendered after the lines. */
  after?: ReactNode;
}

const tasksText = (n: number) =>
  currentLang() === 'de'
    ? `· ${n} laufende Aufgabe${n === 1 ? '' : 'n'}`
    : `· ${n} running task${n === 1 ? '' : 's'}`;

/**
 * The screen is already resolved here: a line gets the button itself, or false if it belongs to
 * another line.
 */
interface LineProps extends Omit<ThinkingLinesProps, 'items' | 'screen' | 'after'> {
  item: ActivityLine;
  screen: ReactNode;
}

function Line({ item, now, onOpen, screen, stop }: LineProps) {
  const { run, sentence, detail, tasks, other } = item;
  const agent = useKnownAgents().byId.get(run.agentId);
  // An agent that isn't known still gets its line, with an ellipsis as its name.
  const name = agent?.name ?? '…';
  const open = isOpenTrace(run);
  // The verb of a thinking agent changes with time, so screen readers needn't announce it.
  const passesTime = open && isThinking(run);
  // Only an open run without other gets its words from activityWords; the rest show their sentence
  // unchanged. Quieting the verb on this inner element leaves the status region around it active
  // for real changes.
  const words = (
    <>
      <b>{name}</b>{' '}
      <span ref={repeatAnimations} data-live={open || undefined} aria-live={passesTime ? 'off' : undefined}>
        {open && !other ? activityWords(item, now, currentLang()) : sentence}
      </span>
    </>
  );
  return (
    <div
      className="think-line"
      data-ended={open ? undefined : run.stopped ? 'stopped' : 'failed'}
      data-other={other || undefined}
      style={{ '--agent': agentColor(agent, run.agentId) } as CSSProperties}
    >
      <AgentAvatar
        agentId={run.agentId}
        size={18}
        frame="body"
        mood={run.ok ? moodOfPhase(run.phase) : 'error'}
      />
      {open && other ? (
        <button type="button" className="think-text" aria-atomic onClick={() => onOpen(run.runId)}>
          {words}
        </button>
      ) : (
        <span className="think-text" aria-atomic title={detail}>
          {words}
        </span>
      )}
      {open && run.startedAt > 0 && <time aria-hidden="true">{elapsedText(run.startedAt, now)}</time>}
      {tasks > 0 && (
        <button type="button" className="think-tasks" onClick={() => onOpen(run.runId)}>
          {tasksText(tasks)}
        </button>
      )}
      {open && !run.runId.startsWith('typing:') && (
        <IconButton
          size="sm"
          icon="chevronRight"
          label={translate('run.historyOf', { name })}
          onClick={() => onOpen(run.runId)}
        />
      )}
      {screen}
      {stop?.show(run) && (
        <button
          type="button"
          className="think-stop"
          aria-label={translate('stop.labelFor', { name })}
          onClick={() => stop.onStop(run)}
        >
          <Icon name="stop" size={10} className="bw-filled" />
          {translate('stop.button')}
        </button>
      )}
    </div>
  );
}

/** Shows one line for each run: the agent, its activity and the elapsed time. */
export function ThinkingLines({ items, screen, after, ...view }: ThinkingLinesProps) {
  // If no line belongs to that run, findIndex gives -1 and Math.max turns it into 0, the first
  // line. With three lines and the run in the last one, the index is 2 and only that line gets the
  // button.
  const own = items.findIndex(({ run }) => run.runId === screen?.runId);
  return (
    // Not atomic: screen readers read only the new sentence, not all the buttons again.
    <div className="think" role="status" aria-atomic={false}>
      {items.map((item, at) => (
        <Line key={item.run.runId} item={item} screen={at === Math.max(0, own) && screen?.node} {...view} />
      ))}
      {after}
    </div>
  );
}
