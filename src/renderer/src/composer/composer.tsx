/*
 * Renders the message box of a channel, a direct conversation or a thread, and sends what is
 * written in it. The field object from useField is shared by the hooks for the draft, the privacy
 * preview, the list of names and dictation. SendControl, ComposerText and dictation are all given
 * the same send function. It checks the text and files, takes over the uploads, empties the field
 * and hands the message to sendMessage. While toCome is set, it keeps the text and remembers the
 * wish to send, which an effect carries out once toCome is no longer set.
 */
import { ComposerCard } from 'bolm-ui/chat/composer-card';
import { IconButton } from 'bolm-ui/icon-button';
import {
  type Ref,
  useCallback,
  useEffect,
  useEffectEvent,
  useImperativeHandle,
  useMemo,
  useRef,
  useSyncExternalStore,
} from 'react';
import type { Channel } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { usePrivacyPreview } from '@/privacy/composer-preview';
import { rememberSentPseudonyms } from '@/privacy/sent-marks';
import { currentPersonId } from '@/store/place/context';
import { sendMessage } from '@/store/sending/sending';
import { useStore } from '@/store/state';
import { useComposerFocus } from '@/ui/focus-composer';
import { dmAgentId } from '@/ui/people';
import { hangUpCall, isCallTarget, useCallTarget } from '@/voice/call-target';
import { AgentPicker } from './agent-picker';
import '@/voice/call-button-texts';
import './texts';
import './composer.css';
import { ComposerText } from './composer-text';
import { DictationBar, DictationNoticeLine, VoiceActionButton } from './dictation-controls';
import { draftPlaceKey, newConversationPlace } from './drafts';
import { ComposerMarksNote } from './mark-menu';
import { MentionPopover } from './mention-popover';
import { maySend, SendControl, type StopWork } from './send-control';
import { sentText } from './sent-text';
import { UploadTray } from './upload-tray';
import { hasAny } from './uploads';
import { useComposerDictation } from './use-composer-dictation';
import { useDraft } from './use-draft';
import { useField } from './use-field';
import { useMentionList } from './use-mention-list';
import { usePaste } from './use-paste';
import { useUploads } from './use-uploads';

/**
 * One shared array, so that the mention list gets the same reference on each render while the
 * channel isn't in the store. A literal in the call would be a new array every time.
 */
const NO_MEMBERS: Channel['members'] = [];

export interface ComposerHandle {
  addFiles: (files: readonly File[]) => void;
  focus: () => void;
}

/**
 * A threadRootId of null means the main conversation, which also decides the draft's place, the
 * tools and the compact layout.
 */
interface ComposerProps {
  channelId: string;
  threadRootId: string | null;
  placeholder?: string;
  stop?: StopWork;
  autoFocus?: boolean;
  /** True while the conversation is being created. The person can write already; the message is sent afterwards. */
  toCome?: boolean;
  ref?: Ref<ComposerHandle>;
}

export function Composer(props: ComposerProps) {
  const { channelId, threadRootId, placeholder, stop, autoFocus = true, toCome, ref } = props;
  const channel = useStore((state) => state.channels.find((each) => each.id === channelId));
  const userId = useStore(currentPersonId);
  const orgId = useStore((state) => state.contextOrgId);
  const { field, view, mention } = useField();
  // Channel c gives the place c, and thread r in it gives c:r. Drafts and uploads are both tied to
  // this key, so a channel and its threads don't mix.
  const place = draftPlaceKey(channelId, threadRootId);
  const partner = !threadRootId && channel ? dmAgentId(channel) : null;
  // Text to an agent may have been written before the conversation existed and is then stored
  // under agent- and the agent's id. The draft hook gets that key as well as the regular place.
  // Threads have no such key.
  const begunAt = partner ? newConversationPlace(partner) : undefined;
  const draft = useDraft(field, userId, place, begunAt);
  const uploads = useUploads(userId, channelId, place);
  // The files are split off because they are needed alone below. The upload tray gets both parts
  // joined again.
  const { drafts, ...notes } = useSyncExternalStore(uploads.subscribe, uploads.snapshot);
  const preview = usePrivacyPreview(orgId, field.watch);
  const list = useMentionList(field, mention, channel?.members ?? NO_MEMBERS);
  const chooser = useRef<HTMLInputElement>(null);
  const onPaste = usePaste(uploads);

  // The effect does nothing when it runs. It returns clearNotes as its cleanup, which React calls
  // when the uploads object changes or the composer is removed.
  useEffect(() => uploads.clearNotes, [uploads]);
  useComposerFocus(field.ref, { channelId, threadRootId, autoFocus });

  const addFiles = useCallback(
    (files: readonly File[]) => {
      field.focus();
      uploads.add(files);
    },
    [uploads, field],
  );
  useImperativeHandle(ref, () => ({ addFiles, focus: field.focus }), [addFiles, field]);

  // A ref and not state, since a change needs no new render. A send during toCome sets it; typing
  // or a real attempt to send clears it.
  const sendsOnceThere = useRef(false);
  const send = () => {
    if (toCome) {
      // For example, "Hi" becomes "Hi" with a line break after it. A second send before the
      // conversation exists adds no further break, because the flag is already set.
      const text = field.text();
      // The text is sent once the conversation exists. If the person types more before that, it begins on a new line.
      if (text.trim() && !sendsOnceThere.current) field.replace(text.length, text.length, '\n');
      // Set after the line break is inserted. Inserting text can fire an input event, and onTyped
      // would clear the flag again.
      sendsOnceThere.current = true;
      return;
    }
    sendsOnceThere.current = false;
    const text = sentText(field.text());
    // Includes files that were chosen after the last render.
    const files = uploads.snapshot().drafts;
    // Runs before the check, so waiting uploads are hurried even if the message can't be sent yet.
    if (hasAny(files, 'uploading')) uploads.hurry();
    // Nothing has been emptied up to here, so a refused message keeps its text, draft and files.
    if (!maySend(text === '', files, view.tooLong)) return;
    // Dictation must let go before the field is emptied. Otherwise, words that arrive late could
    // end up in the next message.
    speech.forget();
    const attachments = uploads.take();
    const sent = attachments.length > 0 ? attachments : undefined;
    // The spans are read before the field is emptied, because the preview watches the field and
    // its marks belong to the text being sent. Sending doesn't wait for this call.
    void rememberSentPseudonyms(orgId, text, preview.snapshot().spans);
    field.setText('');
    draft.clear();
    // Not awaited: the field is already empty and free for the next message.
    void sendMessage(channelId, text, threadRootId, null, sent);
  };

  // Lets the effect below depend on toCome alone and still call the send function of the latest
  // render, with its current channel and organisation.
  const sendNow = useEffectEvent(send);
  useEffect(() => {
    if (!toCome && sendsOnceThere.current) sendNow();
  }, [toCome]);

  // The send function uses speech although it is declared only here. That works because send runs
  // later, from an event or effect, and not during this render. For a conversation with an agent,
  // the key depends on the agent and not on the channel's id.
  const speech = useComposerDictation(field, begunAt ?? place, send);
  const { dictation } = speech;
  // Narrower than dictation.active: while dictation is active without recording, the microphone
  // button shows that it is busy.
  const recording = dictation.phase === 'recording';
  // The button for hanging up appears only at the place the call belongs to, and gives way to the
  // dictation controls while dictation is active.
  const inCall = isCallTarget(useCallTarget(), channelId, threadRootId) && !dictation.active;

  const compact = threadRootId !== null;
  // Memoised, so that a key press that opens or closes the list of names doesn't render these buttons again.
  const tools = useMemo(
    () => (
      <>
        <IconButton icon="plus" label={translate('attach.add')} onClick={() => chooser.current?.click()} />
        {threadRootId && <span className="composer-place">{translate('d1.pickInThread')}</span>}
        {!threadRootId && channel?.kind === 'channel' && (
          <AgentPicker
            channel={channel}
            marked={view.marked}
            text={field.text}
            onPick={field.rewrite}
            onDone={field.focus}
          />
        )}
      </>
    ),
    [threadRootId, channel, view.marked, field],
  );
  return (
    <div
      ref={speech.root}
      className="composer"
      data-place={place}
      data-recording={recording || undefined}
      data-compact={compact || undefined}
      data-files={drafts.length > 0 || view.tooLong !== null || undefined}
      data-tour={compact ? undefined : 'composer'}
    >
      {mention && (
        <MentionPopover
          id={list.id}
          candidates={list.candidates}
          current={list.current}
          myId={userId}
          anyone={list.anyone}
          onPoint={list.pointAt}
          onPick={list.pick}
        />
      )}
      <ComposerCard
        attachments={
          <UploadTray
            uploads={{ drafts, ...notes }}
            tooLong={view.tooLong}
            onRemove={(key) => {
              uploads.remove(key);
              field.focus();
            }}
          />
        }
        tools={
          <>
            {tools}
            <ComposerMarksNote preview={preview} takeFocus={field.focus} />
          </>
        }
        listening={recording}
        fieldOnly={toCome}
        end={
          inCall ? (
            <IconButton
              icon="phoneOff"
              variant="danger"
              label={translate('voiceChat.hangUp')}
              onClick={hangUpCall}
            />
          ) : recording ? (
            <DictationBar dictation={dictation} wave={speech.wave} takeFocus={field.focus} />
          ) : (
            <VoiceActionButton dictation={dictation} takeFocus={field.focus} />
          )
        }
        send={
          <SendControl
            field={field}
            drafts={drafts}
            tooLong={view.tooLong}
            toCome={toCome}
            stop={stop}
            onSend={send}
          />
        }
      >
        <ComposerText
          field={field}
          view={view}
          mention={mention}
          list={list}
          unsure={speech.unsure}
          preview={preview}
          placeholder={recording ? translate('voice.listening') : placeholder}
          onTyped={() => {
            // If the person keeps typing, the message isn't sent automatically.
            sendsOnceThere.current = false;
            // Runs for typed changes, so the draft is marked as changed and dictation can adjust
            // to the new text.
            draft.touch();
            speech.typed();
          }}
          onSend={send}
          onPaste={toCome ? undefined : onPaste}
        />
      </ComposerCard>
      {speech.notice && <DictationNoticeLine notice={speech.notice} onRetry={dictation.retry} />}
      <input
        ref={chooser}
        type="file"
        multiple
        hidden
        aria-label={translate('attach.add')}
        onChange={(event) => {
          // The files are copied into an array before the value is reset, because the reset
          // empties the input's file list.
          addFiles(Array.from(event.currentTarget.files ?? []));
          // Otherwise, the browser wouldn't report it if the person chose the same file again.
          event.currentTarget.value = '';
        }}
      />
    </div>
  );
}
