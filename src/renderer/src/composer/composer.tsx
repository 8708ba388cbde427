import { ComposerCard, SendButton } from 'bolm-ui/chat/composer-card';
import { IconButton } from 'bolm-ui/icon-button';
import {
  type KeyboardEvent,
  type Ref,
  useCallback,
  useEffect,
  useImperativeHandle,
  useMemo,
  useRef,
  useSyncExternalStore,
} from 'react';
import { translate } from '@/lib/texts/translate';
import type { Channel } from '@/store/records';
import { sendMessage } from '@/store/sending';
import { useStore } from '@/store/state';
import { useAgentsIndex, useHumansIndex } from '@/ui/people';
import { AgentPicker } from './agent-picker';
import './composer.css';
import { draftPlaceKey } from './drafts';
import { MentionMirror } from './mention-mirror';
import { MentionPopover, optionId } from './mention-popover';
import { mentionBefore } from './mentions';
import { tooLongText, UploadTray } from './upload-tray';
import { Uploads } from './uploads';
import { useDraft } from './use-draft';
import { useField } from './use-field';
import { useMentionList } from './use-mention-list';
import { addReadable, usePaste } from './use-paste';

const CLOSE_AFTER_BLUR_MS = 120;
const NO_MEMBERS: Channel['members'] = [];

export interface ComposerHandle {
  addFiles: (files: readonly File[]) => void;
  focus: () => void;
}

export interface ComposerProps {
  channelId: string;
  threadRootId: string | null;
  placeholder?: string;
  /** The agents of this place whose work the person may stop. */
  stop?: { ids: readonly string[]; stop: () => void };
  autoFocus?: boolean;
  ref?: Ref<ComposerHandle>;
}

export function Composer(props: ComposerProps) {
  const { channelId, threadRootId, placeholder, stop, autoFocus = true, ref } = props;
  const channel = useStore((state) => state.channels.find((each) => each.id === channelId));
  const userId = useStore((state) => state.profile?.user.id);
  const agents = useAgentsIndex();
  const humans = useHumansIndex();
  const { field, view, mention } = useField();
  const place = draftPlaceKey(channelId, threadRootId);
  const draft = useDraft(field, userId, place);
  const uploads = useMemo(() => new Uploads(channelId), [channelId]);
  const { drafts, ...notes } = useSyncExternalStore(uploads.subscribe, uploads.snapshot);
  const list = useMentionList(field, mention, channel?.members ?? NO_MEMBERS);
  const chooser = useRef<HTMLInputElement>(null);
  const blurTimer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const onPaste = usePaste(uploads, field.focus);

  useEffect(() => () => uploads.clear(), [uploads]);
  useEffect(() => () => clearTimeout(blurTimer.current), []);
  // biome-ignore lint/correctness/useExhaustiveDependencies: every new place takes the focus
  useEffect(() => {
    if (autoFocus) field.ref.current?.focus();
  }, [autoFocus, place, field]);

  const addFiles = useCallback(
    (files: readonly File[]) => void addReadable(uploads, files).then(field.focus),
    [uploads, field],
  );
  useImperativeHandle(ref, () => ({ addFiles, focus: field.focus }), [addFiles, field]);

  const uploading = drafts.some((each) => each.state === 'uploading');
  const ready = drafts.some((each) => each.state === 'done');
  const canSend = !uploading && view.tooLong === null && (!view.blank || ready);
  const canStop = !canSend && view.blank && drafts.length === 0 && stop !== undefined && stop.ids.length > 0;

  const send = () => {
    if (!canSend) return;
    const text = field.text().trim();
    const attachments = uploads.take();
    const sent = attachments.length > 0 ? attachments : undefined;
    field.setText('');
    draft.clear();
    void sendMessage(channelId, text, threadRootId, null, sent);
  };

  const removeWholeMention = (event: KeyboardEvent<HTMLTextAreaElement>): boolean => {
    const { selectionStart, selectionEnd, value } = event.currentTarget;
    if (event.key !== 'Backspace' || event.metaKey || event.altKey || event.ctrlKey || mention) return false;
    if (selectionStart !== selectionEnd) return false;
    const known = (handle: string) => agents.bySlug.has(handle) || humans.byHandle.has(handle);
    const start = mentionBefore(value, selectionStart, known);
    if (start === null) return false;
    field.replace(start, selectionStart, '');
    return true;
  };

  const onKeyDown = (event: KeyboardEvent<HTMLTextAreaElement>) => {
    if (list.onKey(event)) return;
    // An Enter that ends a text composition belongs to the input method; 229 is how some report it.
    const composing = event.nativeEvent.isComposing || event.keyCode === 229;
    if (composing) return;
    if (event.key === 'Enter' && !event.shiftKey) {
      event.preventDefault();
      send();
    } else if (removeWholeMention(event)) event.preventDefault();
  };

  const stopNames = () => stop?.ids.flatMap((id) => agents.byId.get(id)?.name ?? []).join(', ');
  const label = () => {
    if (canStop) {
      const name = stopNames();
      return name ? translate('d1.stopFor', { name }) : translate('d1.stop');
    }
    if (view.tooLong !== null) return tooLongText(view.tooLong);
    return translate(uploading ? 'attach.waitUpload' : 'chat.send');
  };

  const compact = threadRootId !== null;
  return (
    <div
      className="composer"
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
            <IconButton
              icon="plus"
              label={translate('attach.add')}
              onClick={() => chooser.current?.click()}
            />
            {threadRootId && <span className="composer-place">{translate('d1.pickInThread')}</span>}
            {!threadRootId && channel?.kind === 'channel' && (
              <AgentPicker
                channel={channel}
                marked={view.marked}
                text={field.text}
                onPick={(text) => {
                  field.setText(text);
                  draft.touch();
                }}
                onDone={field.focus}
              />
            )}
          </>
        }
        send={
          <SendButton
            mode={canSend ? 'send' : canStop ? 'stop' : 'idle'}
            label={label()}
            shortcut={canSend ? '↵' : undefined}
            onClick={() => {
              if (canStop) stop.stop();
              else send();
              field.focus();
            }}
          />
        }
      >
        <div className="composer-text" data-mirrored={view.marked ? true : undefined}>
          {view.marked && (
            <MentionMirror
              fieldRef={field.ref}
              text={view.marked}
              agents={agents.bySlug}
              humans={humans.byHandle}
            />
          )}
          <textarea
            ref={field.ref}
            className="bw-scroll"
            rows={1}
            placeholder={placeholder}
            aria-label={placeholder ?? translate('d1.message')}
            aria-autocomplete="list"
            aria-controls={mention && list.candidates.length > 0 ? list.id : undefined}
            aria-activedescendant={
              mention && list.candidates.length > 0 ? optionId(list.id, list.current) : undefined
            }
            onInput={() => {
              field.changed();
              draft.touch();
            }}
            onClick={field.moved}
            onSelect={mention ? field.moved : undefined}
            onKeyDown={onKeyDown}
            onPaste={onPaste}
            onFocus={() => clearTimeout(blurTimer.current)}
            onBlur={() => {
              blurTimer.current = setTimeout(field.closeMention, CLOSE_AFTER_BLUR_MS);
            }}
          />
        </div>
      </ComposerCard>
      <input
        ref={chooser}
        type="file"
        multiple
        hidden
        aria-label={translate('attach.add')}
        onChange={(event) => {
          addFiles(Array.from(event.currentTarget.files ?? []));
          // So that the same file can be chosen again.
          event.currentTarget.value = '';
        }}
      />
    </div>
  );
}
