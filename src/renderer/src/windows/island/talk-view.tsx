/*
 * Turns a spoken exchange with an agent into the island's view. `talkView` works out the agent's
 * name once, then hands it with the state to the function for the current phase, which supplies
 * the label and the panel. The closed island's content is chosen separately. Listening, thinking
 * and answering have panels of their own, and any other phase gets the failure panel. No state is
 * kept here: buttons only send actions through `context.act`.
 */
import { stackWidth } from '@shared/capsule/cat-stack';
import type { IslandState, IslandTalk } from '@shared/ipc/kinds/island';
import { cx } from 'bolm-ui/cx';
import type { ReactNode } from 'react';
import { idleCompact, placeOnWing } from './compact';
import {
  type CatMood,
  IslandButton,
  IslandCat,
  IslandIconButton,
  IslandKey,
  IslandPulse,
  IslandWave,
} from './pieces';
import { type IslandView, keyCap, nameOf, type Panel, type ViewContext } from './view';

/**
 * Fixed bars for the wave beside an answer that is being read out, not measured levels as in
 * `listen`. The 14 values match the `bars={14}` in `answer`, so change both together.
 */
const READING = [0.3, 0.5, 0.4, 0.7, 0.45, 0.6, 0.35, 0.55, 0.4, 0.65, 0.5, 0.3, 0.45, 0.6];

interface TalkProps {
  state: IslandState;
  talk: IslandTalk;
  context: ViewContext;
  /** The name of the agent who gets the message or answers it. Empty while it is unknown. */
  name: string;
}

/**
 * With an agent id, `nameOf` tries the look's name, then `talk.name`, then a general text. Without
 * an id, only `talk.name` counts and the name can be empty. The phase views rely on that: `think`,
 * for example, is then labelled as still recognizing.
 */
export function talkView(state: IslandState, talk: IslandTalk, context: ViewContext): IslandView {
  const name = talk.agentId ? nameOf(state, context, talk.agentId, talk.name) : (talk.name ?? '');
  const props = { state, talk, context, name };
  // Only these two phases put the cat on the closed island's wing. While listening and after a
  // failure, it keeps its idle content.
  const known = talk.phase === 'think' || talk.phase === 'answer';
  // Used only if `known` is true, so 'talking' applies to the answer phase alone.
  const mood = talk.phase === 'think' ? 'thinking' : 'talking';
  // The view is open in each phase, whatever `context.open` says. A phase without an entry in
  // `VIEWS` yields undefined there, which is what leads to `failed`.
  return {
    open: true,
    compact: known
      ? placeOnWing(state, { trail: <TalkCat {...props} mood={mood} size={22} />, trailW: stackWidth(1, 0) })
      : idleCompact(state),
    ...(VIEWS[talk.phase] ?? failed)(props),
  };
}

/**
 * A phase decides only the label and the panel, since `talkView` sets `open` and `compact` for all
 * of them.
 */
type PhaseView = (props: TalkProps) => { label: string; panel: Panel };

/**
 * Because the type is partial, a new phase compiles without an entry here and silently appears as
 * a failure.
 */
const VIEWS: Partial<Record<IslandTalk['phase'], PhaseView>> = { listen, think, answer };

/**
 * Without an agent id there is no look to find, so `look` is undefined. `calm` comes from the
 * `state` that is passed in, which lets a caller calm a single cat by passing a changed copy, as
 * `answer` does in its header.
 */
const TalkCat = ({ state, talk, mood, size }: TalkProps & { mood: CatMood; size: number }) => (
  <IslandCat
    id={talk.agentId}
    look={talk.agentId ? state.looks[talk.agentId] : undefined}
    size={size}
    mood={mood}
    calm={state.reduce}
  />
);

/**
 * The row that the three regular phases share: the cat, then title and subtitle with the phase's
 * own text below. `failed` builds its own row, because it has neither title nor subtitle.
 */
const Main = ({ cat, title, sub, children }: Record<'cat' | 'title' | 'sub' | 'children', ReactNode>) => (
  <div className="isl-main">
    {cat}
    <div className="isl-lines">
      <div className="isl-said">
        <b>{title}</b>
        <small>{sub}</small>
      </div>
      {children}
    </div>
  </div>
);

/**
 * Shows the recognized words as they arrive. Before the first ones, a null `talk.level` gives '…',
 * and any number, even 0, gives the prompt to speak. The wave needs at least one value: with no
 * `levels` yet it gets the current level alone, so a null level becomes `[0]`.
 */
function listen(props: TalkProps) {
  const { state, talk, context, name } = props;
  const { t, levels } = context;
  // Affects only the hint at the bottom, because finishing the recording is worded differently in
  // toggle mode.
  const { mode } = state.settings;
  return {
    label: t('island.listening'),
    panel: {
      h: 100,
      lead: (
        <>
          <IslandPulse tone="rec" />
          {t('island.talk')}
        </>
      ),
      trail: (
        <>
          <IslandKey>{keyCap(state)}</IslandKey>
          {t('island.held')}
        </>
      ),
      body: (
        <>
          <Main
            cat={<TalkCat {...props} mood="listening" size={34} />}
            title={t('island.listening')}
            sub={talk.agentId && name ? t('island.to', { name }) : t('island.auto')}
          >
            <span className={cx('isl-live', !talk.text && 'empty')}>
              <span>
                {talk.text || (talk.level === null ? '…' : t('island.speakNow'))}
                {talk.text && !state.reduce && <i className="isl-caret" />}
              </span>
            </span>
          </Main>
          <div className="isl-foot">
            <IslandWave
              levels={levels.length > 0 ? levels : [talk.level ?? 0]}
              bars={44}
              height={20}
              tone="accent"
            />
            <span className="isl-end">
              {t(mode === 'toggle' ? 'island.releaseToggle' : 'island.release')} · <IslandKey>esc</IslandKey>{' '}
              {t('island.cancels')}
            </span>
          </div>
        </>
      ),
    },
  };
}

/**
 * Covers two steps in one panel: recognizing and sending the words, then waiting for the agent.
 */
function think(props: TalkProps) {
  const { state, talk, context, name } = props;
  const { t } = context;
  // Title and footer switch together, and only when the message is sent and the name is known. A
  // sent message without a name still reads as being recognized and sent.
  const reached = talk.sent && name;
  return {
    label: name ? t('island.thinks', { name }) : t('island.recognizing'),
    panel: {
      h: 100,
      lead: (
        <>
          <IslandPulse tone="rec" />
          {t('island.talk')}
        </>
      ),
      trail: name && t('island.to', { name }),
      body: (
        <>
          <Main
            cat={<TalkCat {...props} mood="thinking" size={34} />}
            title={reached ? t('island.thinks', { name }) : t('island.recognizing')}
            sub={talk.sent && talk.auto && t('island.autoPicked')}
          >
            <span className="isl-live empty">
              <span>{talk.text || t('island.speakNow')}</span>
            </span>
          </Main>
          <div className="isl-foot">
            <span className="isl-rest">
              {!state.reduce && (
                <span className="isl-dots" aria-hidden="true">
                  <i />
                  <i />
                  <i />
                </span>
              )}
              <span className="isl-sent">{reached ? t('island.sentTo', { name }) : t('island.sending')}</span>
            </span>
            <span className="isl-end">{t('island.interrupt')}</span>
          </div>
        </>
      ),
    },
  };
}

/**
 * `speaking` switches the large cat's mood, the wave, the note beside the notch and the last
 * button's icon and label. That button sends `talk-stop` either way. The small header cat gets a
 * copy of the state with `reduce` set, so it is calm even when the large one isn't.
 */
function answer(props: TalkProps) {
  const { state, talk, context } = props;
  const { t, act } = context;
  const { speaking } = talk;
  // Needed when the talk has neither an agent id nor a name, since the header, title and label all
  // show it.
  const name = props.name || t('island.zavi');
  return {
    label: name,
    panel: {
      h: 154,
      lead: (
        <>
          <TalkCat {...props} state={{ ...state, reduce: true }} mood="talking" size={16} />
          {name}
        </>
      ),
      trail: speaking && t('island.readingTop'),
      body: (
        <>
          <Main
            cat={<TalkCat {...props} mood={speaking ? 'talking' : 'idle'} size={34} />}
            title={name}
            sub={t('island.answers')}
          >
            <p className="isl-answer">{talk.text || t('island.inChat')}</p>
          </Main>
          <div className="isl-foot">
            {speaking && (
              <span className="isl-rest">
                <IslandWave levels={READING} bars={14} height={14} tone="white" />
                {t('island.reading')}
              </span>
            )}
            <span className="isl-end">
              <IslandButton onPress={() => act({ type: 'talk-open' })}>{t('island.openChat')}</IslandButton>
              <IslandIconButton
                icon={speaking ? 'stop' : 'x'}
                tone={speaking ? 'stop' : 'plain'}
                label={t(speaking ? 'island.stopReading' : 'island.close')}
                onPress={() => act({ type: 'talk-stop' })}
              />
            </span>
          </div>
        </>
      ),
    },
  };
}

/**
 * Shows `talk.text` as the problem, with a button for each action in `talk.actions`. A press
 * returns the action's `id` unchanged, so the ids must differ: they are the React keys too.
 */
function failed({ state, talk, context }: TalkProps) {
  const { t, act } = context;
  // With several buttons, the text is longer: it includes the unsent words, which the person can copy or send again.
  const isLong = talk.actions.length > 1;
  // Without a text, the label falls back to the general word, so that the shape keeps an
  // accessible name. One action gives a height of 100, two give 118.
  return {
    label: talk.text || t('island.talk'),
    panel: {
      h: isLong ? 118 : 100,
      lead: t('island.talk'),
      body: (
        <>
          <div className="isl-main">
            <IslandCat size={34} mood="error" calm={state.reduce} />
            <p className="isl-problem">{talk.text}</p>
          </div>
          <div className="isl-foot">
            <span className="isl-end">
              {talk.actions.map(({ id, label }) => (
                <IslandButton key={id} onPress={() => act({ type: 'talk-action', id })}>
                  {label}
                </IslandButton>
              ))}
              <IslandIconButton
                icon="x"
                label={t('island.close')}
                onPress={() => act({ type: 'talk-stop' })}
              />
            </span>
          </div>
        </>
      ),
    },
  };
}
