/*
 * Draws an agent's screen: a head with status and buttons, the stage with the picture, and a foot
 * for hints and errors. The state and the picture come from useScreen, and screenPhase reduces the
 * state to one phase, which selects the texts, the buttons and the stage's content. Mouse and
 * keyboard input passes through useStageInput, which is active only while this person has control.
 * Both hooks share the ref of the stage, and taking control moves the focus there.
 */
import { Button } from 'bolm-ui/button';
import { Icon } from 'bolm-ui/icon';
import { IconButton } from 'bolm-ui/icon-button';
import { Spinner } from 'bolm-ui/spinner';
import { useCallback, useEffect, useRef, useState } from 'react';
import type { ScreenStatus } from '@/lib/records/screen';
import { type TextKey, translate } from '@/lib/texts/translate';
import { type ScreenPhase, type ScreenState, screenErrorKey, screenPhase } from './screen-state';
import { useScreen } from './use-screen';
import { useStageInput } from './use-stage-input';
import './screen.css';

/**
 * Limits how long the start button looks busy; it doesn't measure the real start.
 */
const START_MS = 1_200;
const NOTE_MS = 2_600;

/**
 * The Record type makes the compiler demand a text for every phase, so a new phase can't be
 * forgotten here.
 */
const STATUS: Record<ScreenPhase, TextKey> = {
  connecting: 'screen.connecting',
  reconnecting: 'screen.reconnecting',
  unavailable: 'screen.unavailable',
  stopped: 'screen.notRunning',
  me: 'screen.youControl',
  other: 'screen.otherControls',
  agent: 'screen.agentWorks',
};

/** Holds a value for a limited time. A new value restarts the time. */
function useMoment<T>(ms: number) {
  const [value, setValue] = useState<T | null>(null);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  // Stops the timer when the component goes away.
  useEffect(() => () => clearTimeout(timer.current), []);
  const show = useCallback(
    (next: T | null) => {
      // Without this, the timer of an older value would remove the newer one early: with 2600 ms,
      // a note replaced after 2000 ms would vanish after another 600 ms.
      clearTimeout(timer.current);
      setValue(next);
      // Passing null clears the value at once and needs no timer.
      if (next !== null) timer.current = setTimeout(() => setValue(null), ms);
    },
    [ms],
  );
  // The setter keeps its identity while the time stays the same, so effects can depend on it
  // without running again at each render.
  return [value, show] as const;
}

interface FootProps {
  state: ScreenState;
  phase: ScreenPhase;
  focused: boolean;
  name: string;
  status: ScreenStatus;
}

/**
 * An error takes the place of the hint. Memory is shown only for a running screen whose status
 * holds both numbers, and these come from the status given to the view, not from the live
 * messages.
 */
function Foot({ state, phase, focused, name, status }: FootProps) {
  const { error, ready, canControl, running } = state;
  const { memory_used_mb: used, memory_limit_mb: limit } = status;
  const hint = () => {
    // Keys reach the stage only while it has the focus, so a person in control is told to click it
    // if the focus is elsewhere.
    if (phase === 'me') return translate(focused ? 'screen.controlHint' : 'screen.clickToFocus', { name });
    return ready && !canControl && running ? translate('screen.watchOnly', { name }) : null;
  };
  // A null key means that the error is itself a readable text, which is then shown unchanged.
  const key = error && screenErrorKey(error);
  return (
    <div className="screen-foot">
      {error ? <p role="alert">{key ? translate(key) : error}</p> : <p>{hint()}</p>}
      {running && typeof used === 'number' && typeof limit === 'number' && (
        <span>{translate('screen.memory', { used: Math.round(used), limit: Math.round(limit) })}</span>
      )}
    </div>
  );
}

interface ScreenViewProps {
  agentId: string;
  agentName: string;
  status: ScreenStatus;
  enlarged: boolean;
  onToggleSize: () => void;
}

/** Shows an agent's own screen live. A person with the right to do so can control its mouse and keyboard. */
export function ScreenView({ agentId, agentName: name, status, enlarged, onToggleSize }: ScreenViewProps) {
  // Needed by both hooks and by the button that takes control, so it is created here.
  const stage = useRef<HTMLDivElement>(null);
  const { state, frame, onDrawn, send, pointer, start, release } = useScreen(agentId, status, stage);
  const [note, showNote] = useMoment<string>(NOTE_MS);
  const [starting, showStarting] = useMoment<boolean>(START_MS);
  const [focused, setFocused] = useState(false);
  const phase = screenPhase(state);
  // True only if the screen names this person as its controller, not as soon as control has been
  // requested.
  const mine = phase === 'me';
  const { conn, running, ready, canControl, error } = state;
  // Removes a note that is still showing when an error appears, so the two don't compete.
  useEffect(() => {
    if (error) showNote(null);
  }, [error, showNote]);

  const input = useStageInput({
    stage,
    remote: state,
    active: mine,
    pointer,
    send,
    // Explains why input had no effect: people who may take control learn how, others that they
    // can only watch. Before the hello or without a running screen there is nothing to explain.
    onRefused: () => {
      if (running && ready)
        showNote(translate(canControl ? 'screen.takeHint' : 'screen.watchOnly', { name }));
    },
  });
  // A closed connection has the phase "reconnecting" too, so the final failure must be told apart
  // by conn.
  const statusText = translate(conn === 'closed' ? 'screen.failed' : STATUS[phase], { name });
  // While reconnecting, the last picture stays visible under the status text. If no picture has
  // arrived yet, the placeholder is shown instead.
  const pictured = frame !== null && running && ['agent', 'me', 'other', 'reconnecting'].includes(phase);
  // Excludes a closed connection, which would otherwise show a spinner although no further attempt
  // follows.
  const waiting = phase === 'connecting' || (phase === 'reconnecting' && conn !== 'closed');
  // Gives the placeholder's text when nothing is awaited. After a final failure it is null,
  // because the head already shows the status.
  const about = () => {
    if (phase === 'stopped') {
      return translate(canControl ? 'screen.notRunningOwner' : 'screen.notRunningHint', { name });
    }
    return phase === 'unavailable' ? translate('screen.unavailable') : null;
  };

  return (
    <div className="screen" data-enlarged={enlarged || undefined}>
      <div className="screen-head">
        <p role="status" data-phase={phase}>
          <i aria-hidden />
          {statusText}
        </p>
        {canControl && phase === 'stopped' && (
          <Button
            size="sm"
            icon="play"
            loading={starting !== null}
            onClick={() => {
              // The button becomes usable again when the time is up, whether or not the start has
              // succeeded. If the screen runs by then, the phase has changed and the button is
              // gone.
              showStarting(true);
              void start();
            }}
          >
            {translate(starting === null ? 'screen.start' : 'screen.starting')}
          </Button>
        )}
        {canControl && running && (phase === 'agent' || phase === 'other') && (
          <Button
            size="sm"
            variant="primary"
            icon="pointer"
            onClick={() => {
              showNote(null);
              // This is only a request: the buttons and the input change once a message from the
              // screen names the new controller.
              send({ type: 'take' });
              // Keys then go to the stage without another click, and the page doesn't jump to it.
              stage.current?.focus({ preventScroll: true });
            }}
          >
            {translate('screen.take')}
          </Button>
        )}
        {mine && (
          <Button size="sm" onClick={release}>
            {translate('screen.release')}
          </Button>
        )}
        <IconButton
          size="sm"
          icon={enlarged ? 'minimize' : 'expand'}
          label={translate(enlarged ? 'screen.restore' : 'screen.maximize')}
          onClick={onToggleSize}
        />
      </div>
      {/* There is no native element for a picture that receives key presses, as in a remote desktop. */}
      <div
        ref={stage}
        className="screen-stage"
        role="application"
        // biome-ignore lint/a11y/noNoninteractiveTabindex: it needs the focus to receive keys
        tabIndex={0}
        aria-label={translate('screen.title', { name })}
        data-mine={mine || undefined}
        style={enlarged ? undefined : { aspectRatio: `${state.width} / ${state.height}` }}
        onFocus={() => setFocused(true)}
        onBlur={() => setFocused(false)}
        {...input}
      >
        {pictured ? (
          <>
            <img src={frame} alt="" draggable={false} onLoad={onDrawn} />
            {phase === 'reconnecting' && <p className="screen-over">{statusText}</p>}
          </>
        ) : (
          <div className="screen-empty">
            {waiting ? (
              <>
                <Spinner size={22} label="" />
                <p>{statusText}</p>
              </>
            ) : (
              <>
                <Icon name="monitor" size={22} />
                <p>{about()}</p>
              </>
            )}
          </div>
        )}
        {note && (
          <p className="screen-over" role="status">
            {note}
          </p>
        )}
      </div>
      <Foot state={state} phase={phase} focused={focused} name={name} status={status} />
    </div>
  );
}
