/*
 * Turns the person's recognised words into chat messages and the agents' messages into speech.
 * CallHearing reports words and finished turns, CallRuns reports runs and early text, and
 * SpeechOutput reports what is being spoken. Their callbacks all end in one CallState, which #show
 * replaces and announces. While no speech plays, #rest derives the phase from the fault, mute,
 * hearing and waiting state. start() attaches the listeners, follow() feeds in run traces, and
 * end() freezes the view while the last words are still recognised and sent.
 */
import { Listeners } from 'bolm-ui/listeners';
import type { RunTraces } from 'bolm-ui/runs/trace';
import { showToast } from 'bolm-ui/toast';
import {
  startThinkingLoop,
  stopThinkingLoop,
  type ThinkingLoop,
  uiSoundLevel,
} from 'bolm-ui/voice/call-sounds';
import { onPageEvent } from '@/lib/page-events';
import type { Message } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { refreshMessages } from '@/store/conversations/message-loading';
import { refreshThread } from '@/store/conversations/threads';
import { finishAtQuit } from '@/store/sending/finish-at-quit';
import { sendMessage } from '@/store/sending/sending';
import { getState, subscribeStore } from '@/store/state';
import { findAgent } from '@/ui/people';
import { type CallTarget, isCallTarget, messagesReadAloud, trackUnsentWords } from '../call-target';
import { Deafness } from '../deafness';
import type { VoiceLanguage } from '../voice-languages';
import { AnswerWait } from './answer-wait';
import { callAgents, callChannel, channelAgents, focusAgent, isGroupCall } from './call-agents';
import { CallHearing } from './call-hearing';
import { startCallListening } from './call-listening';
import { callGreeting, callIntro, fillersOf, pickFiller } from './call-phrases';
import { isCallAgentMessage } from './call-place';
import { CallRuns } from './call-runs';
import { isSoundGated, playUiSound } from './call-sounds';
import {
  type CallFault,
  type CallPhase,
  type CallState,
  type TranscriptEntry,
  withEntry,
} from './call-state';
import { stripSpokenPrefix } from './early-sentence';
import { parseEmotionTag, voiceEmotionOf } from './emotion';
import { isBargeIn, isEcho } from './heard-words';
import { openQuestion } from './open-question';
import { type Speaker, SpeechOutput } from './speech-output';
import { speechText } from './speech-text';
import './texts';

const LEVEL_MS = 60;
/** How long the microphone may still hear the application after it has fallen silent. */
const ECHO_TAIL_MS = 450;
/** How long the service may take to recognise words that the microphone heard from the application. */
const ECHO_MS = 2500;

/**
 * These are text keys, which faultText translates at each call, so no text is fixed when the
 * module loads.
 */
const FAULT_TEXT = {
  connect: 'voiceChat.failed',
  denied: 'voiceChat.denied',
  noMic: 'voiceChat.noMic',
} as const;
export const faultText = (fault: CallFault): string => translate(FAULT_TEXT[fault]);

/**
 * Outside effects that a caller can replace through the constructor. The thinking loop isn't among
 * them: #sound starts and stops it directly.
 */
interface CallTools {
  listen: typeof startCallListening;
  send: typeof sendMessage;
  sound: typeof playUiSound;
  player?: ConstructorParameters<typeof SpeechOutput>[1];
}
const TOOLS: CallTools = { listen: startCallListening, send: sendMessage, sound: playUiSound };

/** Runs one call: sends what the person says as messages, and reads the agents' answers aloud. */
export class CallEngine {
  readonly #changes = new Listeners('call');
  readonly #levels = new Listeners<[level: number]>('call level');
  readonly #speech: SpeechOutput;
  readonly #runs: CallRuns;
  readonly #hearing: CallHearing;
  /**
   * #show replaces this object and doesn't change it in place, so a subscriber can detect a change
   * by identity. `startedAt` is the time of construction, not of start().
   */
  #view: CallState = {
    phase: 'connecting',
    muted: false,
    weak: false,
    fault: null,
    notice: '',
    heard: '',
    said: '',
    speakerId: null,
    transcript: [],
    startedAt: Date.now(),
  };
  /**
   * Never reset, so one engine serves one call.
   */
  #over = false;
  /**
   * Filled by start() with the functions that detach its timer and listeners.
   */
  #ends: (() => void)[] = [];
  /** The call's organisation. The person may have switched to another one before their last words are recognised. */
  #orgId = getState().contextOrgId;
  /**
   * end() reads this only after the hearing has delivered its last words, so it waits for the send
   * that those words began.
   */
  #sending: Promise<unknown> = Promise.resolve();
  #allSaid = () => {};

  /**
   * The phase changes here only if it is still 'working', so that hearing or speaking isn't
   * overwritten. #rest then stays at 'working' or falls back to 'listening', depending on
   * `waiting`.
   */
  readonly #wait = new AnswerWait(() => {
    if (this.#view.phase === 'working') this.#restIfSilent();
  });
  /**
   * The id of the person's latest message. #storeChanged treats what follows it in the list as
   * possible answers.
   */
  #lastPost: string | null = null;
  /**
   * Agents that were already working when the person posted. Their activity may belong to earlier
   * work, so they get no filler or acknowledgement, and their early text isn't announced.
   */
  #busyAtPost = new Set<string>();
  /**
   * The number of agents at the last count. Zero means that none were counted yet, so the first
   * count plays no sound.
   */
  #company = 0;
  /**
   * Whether an agent has reacted since the latest post, by early text, a filler or an answer. It
   * selects the 'first' or 'later' thinking loop.
   */
  #gotFeedback = false;
  #loop: ThinkingLoop | null = null;
  /**
   * The same message can arrive as a page event and again at every scan in #storeChanged. This set
   * keeps it from being spoken twice.
   */
  #seen = new Set<string>();
  /**
   * Kept until the next message is sent, which carries it as `voice_interrupted`.
   */
  #interrupted: { message_id: string; heard: string } | null = null;
  #lastFiller: string | null = null;
  readonly #deafness = new Deafness();
  /** When the microphone last heard a sound while an agent spoke. Reset by the next sound after the agent's speech. */
  #echoAt = Number.NEGATIVE_INFINITY;
  /**
   * Stores the exact acknowledgement prepared when a run begins, because #fillSilence must later
   * speak that same text and the filler in it is picked anew each time.
   */
  readonly #acks = new Map<string, string>();

  constructor(
    readonly target: CallTarget,
    private readonly language: VoiceLanguage,
    private readonly tools: CallTools = TOOLS,
  ) {
    // Speech is built before the hearing, although mustWait needs it. This works because the arrow
    // function looks up #hearing only when it is called.
    this.#speech = new SpeechOutput(
      {
        language,
        isGroup: () => this.isGroup(),
        mustWait: () => this.#hearing.speaks,
        onItem: ({ caption, speaker }) =>
          this.#show({ said: caption, speakerId: speaker.id, phase: 'speaking' }),
        onDone: (failed) => this.#speechDone(failed),
      },
      tools.player,
    );
    this.#runs = new CallRuns(target, {
      onRun: (agentId) => this.#prepareAck(agentId),
      onEarly: (agentId, text, runId, emotion) => {
        this.#gotFeedback = true;
        const announce = !this.#busyAtPost.has(agentId);
        this.#speech.queue(this.#speaker(agentId), text, { runId, emotion, announce });
      },
      onSilence: (agentId) => this.#fillSilence(agentId),
    });
    this.#hearing = new CallHearing(
      {
        language,
        // True whenever the application itself may be audible, including the tail after speech. If
        // speech stops at 0 ms, the tail still counts at 449 ms and is over at 450 ms.
        gated: () => this.#speech.sounding || this.#loop !== null || !this.#hasFaded() || isSoundGated(),
        playLevel: () => Math.max(uiSoundLevel(), this.#speech.loudness()),
        deaf: this.#deafness.holds,
        // A sound within the 450 ms tail changes nothing, because it may still be the agent's
        // voice. Only a later one clears the mark.
        onSound: () => {
          if (this.#speech.sounding) this.#echoAt = Date.now();
          else if (this.#hasFaded()) this.#echoAt = Number.NEGATIVE_INFINITY;
        },
        onChange: () => this.#restIfSilent(),
        onWeak: (weak) => this.#show({ weak }),
        onFault: (fault) => {
          // Tells a person who isn't looking at the window that the call has failed, so that they stop talking.
          if (!this.#over) tools.sound('mute');
          this.#show({ phase: 'error', fault, notice: faultText(fault), weak: false });
        },
        onWords: (words) => this.#hear(words),
        onTurnEnd: (words, at) => this.#isMeant(words, at),
        onSaid: (words) => {
          this.#sending = this.#send(words);
        },
        onNotUnderstood: () => {
          this.#restIfSilent();
          // Uses tell() because a turn may prove incomplete only after the call has ended, when
          // #show does nothing.
          this.tell(translate('voiceChat.sendFailed'));
        },
      },
      tools.listen,
    );
  }

  readonly subscribe = this.#changes.subscribe;
  readonly view = (): CallState => this.#view;
  readonly onLevel = this.#levels.subscribe;
  readonly working = (): string[] => this.#runs.working();
  readonly lastSpeaker = (): string | null => this.#speech.lastSpeaker;
  readonly agents = () => callAgents(getState(), this.target, this.#runs.joined);
  /**
   * Computed anew at each call, since agents can join while the call is running.
   */
  readonly isGroup = (): boolean => isGroupCall(this.target, this.agents());

  /**
   * The view must be replaced before #sound runs, because the thinking loop depends on the new
   * phase.
   */
  #show(change: Partial<CallState>): void {
    if (this.#over) return;
    this.#view = { ...this.#view, ...change };
    this.#changes.notify();
    this.#sound();
  }

  /** Returns the phase of the call while no agent speaks. */
  #rest(): CallPhase {
    // The order sets the priority. A muted call that still waits for an answer is 'muted', not
    // 'working', which also silences the thinking loop.
    if (this.#view.fault) return 'error';
    if (this.#view.muted) return 'muted';
    if (this.#hearing.words) return 'hearing';
    if (!this.#hearing.active) return 'connecting';
    return this.#wait.waiting ? 'working' : 'listening';
  }

  #restIfSilent(): void {
    // While speech plays, the phase is left to onItem, and #speechDone sets it afterwards.
    if (!this.#speech.playing) this.#show({ phase: this.#rest() });
  }

  #say(entry: TranscriptEntry): void {
    this.#show({ transcript: withEntry(this.#view.transcript, entry) });
  }

  #speaker(agentId: string, name = ''): Speaker {
    const agent = findAgent(getState().agents, agentId);
    return { id: agentId, name: agent?.name ?? name, voice: agent?.voice_effective ?? null };
  }

  // Start and end

  start(): void {
    this.tools.sound('open');
    this.#allSaid = trackUnsentWords(this.#hearing.hurry);
    // Levels have their own listeners, so that an update every 60 ms doesn't replace the whole
    // view.
    const levels = setInterval(() => this.#levels.notify(this.#level()), LEVEL_MS);
    this.#ends = [
      () => clearInterval(levels),
      onPageEvent('bolm-message', (message) => this.#hearMessage(message)),
      onPageEvent('bolm-agent-step', (step) => this.#runs.hearStep(step)),
      subscribeStore(() => this.#storeChanged()),
    ];
    // Not awaited, and called after the listeners are attached, so messages that arrive while the
    // microphone opens aren't missed.
    void this.#greet();
  }

  async #greet(): Promise<void> {
    const state = getState();
    const focus = focusAgent(state, this.target, null);
    const greeter = focus ?? channelAgents(state.agents, callChannel(state, this.target))[0];
    if (!greeter) return void this.#hearing.start();
    const speaker = this.#speaker(greeter.id);
    const greeting = callGreeting(greeter.name, this.language);
    this.#speech.prepare(speaker, greeting);
    if (!this.isGroup()) {
      // In a group, #prepareAck prepares a filler together with the agent's introduction instead.
      for (const filler of fillersOf(this.language)) this.#speech.prepare(speaker, filler);
    }
    await this.#hearing.start();
    // start() of the hearing doesn't throw when the microphone fails, so `active` must be checked.
    // Opening it can also take long enough for the call to end or an agent to begin speaking.
    if (this.#over || !this.#hearing.active || !this.#speech.idle) return;
    this.#speech.announced.add(greeter.id);
    this.#say({ who: 'agent', text: greeting, agentId: greeter.id });
    this.#speech.queueFiller(speaker, greeting);
  }

  /** Ends the call. Words that the person has already said are still sent once they are recognised. */
  end(): void {
    // Must come first: ending the hearing finishes the current turn at once, and its callbacks
    // must no longer change the view.
    this.#over = true;
    const releaseQuit = finishAtQuit();
    // #send reaches the send tool without waiting for anything, so the last message is on its way
    // when the quit hold is released. #allSaid runs only after that send has resolved.
    void this.#hearing.end().then(() => {
      releaseQuit();
      void this.#sending.then(this.#allSaid);
    });
    for (const end of this.#ends) end();
    this.#wait.end();
    this.#speech.end();
    this.#runs.end();
    stopThinkingLoop();
  }

  #level(): number {
    if (this.#view.phase === 'hearing') return this.#hearing.level();
    return this.#view.phase === 'speaking' ? this.#speech.level() : 0;
  }

  // Hearing the person

  #hasFaded = (): boolean => Date.now() - this.#speech.stoppedAt >= ECHO_TAIL_MS;

  /** Returns whether words recognised at this time may be an agent's voice that the microphone has heard. */
  #mayBeEcho = (at = Date.now()): boolean => at - this.#echoAt < ECHO_MS;

  /**
   * Returning false makes CallHearing keep the words out of the person's turn. #speechDone later
   * skips them.
   */
  #hear(words: string): boolean {
    const { current, sounding, lastSpoken } = this.#speech;
    // If the microphone last heard a sound during speech at 10.0 s, words arriving at 12.0 s may
    // be echo (2000 < 2500), but words at 12.6 s can't be.
    const mayBeEcho = this.#mayBeEcho();
    if (current && (sounding || mayBeEcho)) {
      if (isBargeIn(words, `${current.text} ${lastSpoken}`)) this.#interrupt();
      // If the words can't be an echo, the person said them before the agent began to speak.
      else if (mayBeEcho) return false;
    }
    // Read again instead of using `sounding` from above, because #interrupt may have stopped the
    // speech.
    const phase = this.#speech.sounding ? 'speaking' : 'hearing';
    // During a fault the words are still accepted, but the error phase and its notice stay
    // visible.
    if (!this.#view.fault) this.#show({ heard: words, notice: '', weak: false, phase });
    return true;
  }

  #interrupt(): void {
    const { messageId, runId } = this.#speech.current ?? {};
    // Without a message id, as with a filler, the interruption isn't recorded for the next
    // message. The run is still told about it.
    if (messageId) this.#interrupted = { message_id: messageId, heard: this.#speech.heardOf(messageId) };
    this.#runs.interrupt(runId);
    this.#wait.end();
    this.#speech.stop();
    this.#show({ said: '', speakerId: null });
  }

  /**
   * `at` is the end of the turn, not the present. If a turn ends 1 s after the last echo and its
   * transcript takes 3 s more, the check still compares 1000 ms with 2500 ms.
   */
  #isMeant(words: string, at: number): boolean {
    if (words && !(this.#mayBeEcho(at) && isEcho(words, this.#speech.lastSpoken))) return true;
    this.#show({ heard: '' });
    this.#restIfSilent();
    return false;
  }

  async #send(words: string): Promise<void> {
    const state = getState();
    // A missing channel proves something only if the store shows the call's organisation and has
    // finished loading.
    const isHere = state.contextOrgId === this.#orgId && !state.loading;
    // The call has ended because its conversation is gone.
    if (isHere && !callChannel(state, this.target)) return;
    // Stays null if nothing was interrupted, and spreading null into `meta` adds nothing.
    const interrupted = this.#interrupted && { voice_interrupted: this.#interrupted };
    this.#interrupted = null;
    this.#say({ who: 'me', text: words });
    // Waiting begins before the send, so that an answer arriving while the request is open can end
    // it. After the call has ended, nobody waits, and `post` is null.
    const post = this.#over ? null : this.#posted();
    this.#show({ notice: '' });
    this.#restIfSilent();
    const { channelId } = this.target;
    const meta = { via: 'voice', ...interrupted };
    const message = await this.tools.send(
      channelId,
      words,
      this.#rootId(),
      null,
      undefined,
      meta,
      this.#orgId,
    );
    if (message) {
      // Marks the message as known, so that #hearMessage doesn't treat its arrival as a new one.
      this.#runs.roots.add(message.id);
      this.#lastPost = message.id;
    } else if (post !== null && this.#wait.isLatest(post)) {
      // Reached only if no newer post exists. When an earlier send fails, the wait for a later one
      // goes on.
      this.#wait.end();
      this.#show({ notice: translate('voiceChat.sendFailed') });
      this.#restIfSilent();
    }
  }

  #rootId = (): string | null => (this.target.kind === 'thread' ? this.target.rootId : null);

  // Waiting for the agents

  /** Begins to wait for an answer after the person has said or written something. */
  #posted(): number {
    const post = this.#wait.begin();
    this.#gotFeedback = false;
    // Combines two sources, the runs known in the channel and the status in the store, as either
    // may show work that the other doesn't.
    this.#busyAtPost = new Set([
      ...this.#runs.busyInChannel(),
      ...this.agents().flatMap(({ id, status }) => (status.state === 'working' ? id : [])),
    ]);
    this.#runs.posted();
    this.#watchWork();
    return post;
  }

  #watchWork(): void {
    this.#wait.watch(this.agents().some(({ status }) => status.state === 'working'));
  }

  /** Receives the traces of all runs that the page knows. */
  follow(traces: RunTraces): void {
    this.#runs.follow(traces);
    this.#greetCompany();
    // The loop also depends on the working runs, which can change without any change to the view.
    this.#sound();
  }

  /** Plays a sound when another agent joins the call in a thread. */
  #greetCompany(): void {
    const count = this.target.kind === 'thread' ? this.agents().length : 0;
    // Going from 1 agent to 2 plays the sound. Going from 0 to 1 is the first count, and a drop
    // from 2 to 1 only updates the number.
    if (this.#company > 0 && count > this.#company) this.tools.sound('open');
    this.#company = count;
  }

  #storeChanged(): void {
    const state = getState();
    // While another organisation is shown and the channel can't be found, the previous id is kept
    // for sending.
    if (callChannel(state, this.target)) this.#orgId = state.contextOrgId;
    this.#watchWork();
    this.#greetCompany();
    if (!this.#wait.waiting || !this.#lastPost) return;
    const { lists, threads, conn } = state;
    const rootId = this.#rootId();
    const list = rootId ? threads[rootId] : lists[this.target.channelId];
    // The answer may have arrived while the live connection was interrupted.
    if (list?.stale && !list.loading && !list.error && conn === 'live') {
      void (rootId ? refreshThread(rootId) : refreshMessages(this.target.channelId));
    }
    // If the post isn't in the list yet, the result is -1 and nothing is scanned. Otherwise
    // slice(0) would read the whole list as answers.
    const post = list?.items.findLastIndex(({ id }) => id === this.#lastPost) ?? -1;
    if (post >= 0) for (const message of list!.items.slice(post + 1)) this.#hearMessage(message);
  }

  #prepareAck(agentId: string): void {
    if (!this.isGroup() || this.#busyAtPost.has(agentId)) return;
    const speaker = this.#speaker(agentId);
    const ack = `${callIntro(speaker.name, this.language)} ${pickFiller(this.language, this.#lastFiller)}`;
    this.#acks.set(agentId, ack);
    this.#speech.prepare(speaker, ack);
  }

  #fillSilence(agentId: string): void {
    // Nothing is filled in while the person is being heard or other speech is pending.
    if (this.#view.phase === 'hearing' || this.#busyAtPost.has(agentId) || !this.#speech.idle) return;
    const ack = this.isGroup() && this.#acks.get(agentId);
    // The acknowledgement already contains the introduction, so the agent counts as announced.
    if (ack) this.#speech.announced.add(agentId);
    else this.#lastFiller = pickFiller(this.language, this.#lastFiller);
    this.#gotFeedback = true;
    // The filler can't be null here: without an acknowledgement, the line above has just picked
    // one.
    this.#speech.queueFiller(this.#speaker(agentId), ack || this.#lastFiller!);
  }

  #sound(): void {
    const wanted = this.#view.phase === 'working' && (this.#wait.waiting || this.#runs.working().length > 0);
    const loop = wanted && !this.#over ? (this.#gotFeedback ? 'later' : 'first') : null;
    // #show calls this at every change, so an unchanged loop must not be started again.
    if (loop === this.#loop) return;
    this.#loop = loop;
    if (loop) startThinkingLoop(loop);
    else stopThinkingLoop();
  }

  // Answers

  #hearMessage(message: Message): void {
    if (this.#seen.has(message.id)) return;
    const { author, meta, channel_id: channelId, thread_root_id: rootId = null } = message;
    const { roots } = this.#runs;
    if (isCallAgentMessage(message, this.target, roots)) {
      // An answer from a stale run is marked as seen too, but isn't spoken or shown in the
      // transcript.
      this.#seen.add(message.id);
      if (!this.#runs.isStale(meta?.run_id)) this.#answer(message);
    } else if (
      author.type === 'user' &&
      author.id === getState().profile?.user.id &&
      isCallTarget(this.target, channelId, rootId)
    ) {
      this.#seen.add(message.id);
      if (roots.has(message.id)) return;
      roots.add(message.id);
      // #send already makes the transcript entry and begins the wait for spoken words. Going on
      // would do both twice.
      if (meta?.via === 'voice') return;
      // The person has typed this message instead of saying it.
      this.#say({ who: 'me', text: speechText(message.content) });
      this.#lastPost = message.id;
      this.#posted();
      this.#restIfSilent();
    }
  }

  #answer(message: Message): void {
    const { author, meta, content } = message;
    const agentId = author.id!;
    this.#wait.end();
    this.#gotFeedback = true;
    // The part of this run's text that was already read aloud early, if any.
    const spoken = this.#runs.answered(agentId, meta?.run_id);
    // The emotion from the tag is only a fallback for one given in the message's meta.
    const { emotion, text } = parseEmotionTag(content);
    const question = openQuestion(message);
    const whole = question ?? speechText(text);
    // An open question is read in full, even if early text of the run was already spoken. Other
    // answers continue after the spoken part.
    const rest = question || !spoken ? whole : stripSpokenPrefix(whole, spoken);
    if (whole) {
      // Uses `whole`, not `rest`, so an answer that was spoken entirely as early text also counts
      // as read aloud.
      messagesReadAloud.add(message.id);
      this.#say({ who: 'agent', text: whole, agentId });
    }
    const speaks = this.#speech.queue(this.#speaker(agentId, author.name ?? ''), rest, {
      messageId: message.id,
      runId: meta?.run_id,
      emotion: voiceEmotionOf(meta) ?? emotion,
    });
    // If nothing is left to speak, the phase has to leave 'working' here.
    if (!speaks) this.#restIfSilent();
  }

  #speechDone(failed: boolean): void {
    // If the microphone heard words during an agent's speech and they didn't interrupt it, they were the agent's own.
    this.#hearing.skip(this.#speech.lastSpoken);
    // skip() leaves words alone that were accepted as the person's, so they stay visible here and
    // #rest returns 'hearing', unless the call is muted or has a fault.
    this.#show({
      heard: this.#hearing.words,
      said: '',
      speakerId: null,
      phase: this.#rest(),
      ...(failed && { notice: translate('voiceChat.voiceFailed') }),
    });
  }

  /** Ignores the microphone and pauses the agents' voices while the person speaks to another agent by push-to-talk. */
  readonly deafen = (on: boolean): void => {
    this.#deafness.set(on);
    this.#speech.hold(on);
  };

  // Controls

  readonly toggleMute = (): void => {
    const muted = !this.#view.muted;
    this.tools.sound(muted ? 'mute' : 'unmute');
    // Stopping finishes the current turn, so words said before muting are still sent.
    if (muted) this.#hearing.stop();
    this.#show({ muted, heard: '', weak: false });
    // Unmuting doesn't reopen the microphone while a fault is shown. That is left to retry().
    if (muted || this.#view.fault) this.#restIfSilent();
    else void this.#hearing.start();
  };

  readonly retry = (): void => {
    this.#hearing.forgive();
    // The fault must be cleared before the hearing starts, because start() triggers onChange at
    // once and #rest would return 'error' again.
    this.#show({ notice: '', weak: false, fault: null });
    if (this.#view.muted) this.#restIfSilent();
    else void this.#hearing.start();
  };

  /** Shows a notice in the call's window, or in the main window once the call has ended. */
  readonly tell = (notice: string): void => {
    if (this.#over) showToast({ title: notice, tone: 'info' });
    else this.#show({ notice });
  };
}
