/*
 * Renders the composer's text area with a mirror of its text and handles its keys. The text area
 * gets no `value`, so its text lives in the DOM, and the parts here reach it through the shared
 * `field.ref`. A key passes the input method, the mention list, sending and mention removal in
 * that order, and the first that takes it ends the chain. Typing is reported to `field` first and
 * then to the parent through `onTyped`.
 */
import type { MarksMirrorHandle } from 'bolm-ui/privacy/marks-mirror';
import { type ClipboardEventHandler, useEffect, useEffectEvent, useRef } from 'react';
import { translate } from '@/lib/texts/translate';
import { type ComposerPreview, useMarks } from '@/privacy/composer-preview';
import { useAgentsIndex, useHumansIndex } from '@/ui/people';
import { ComposerMarks, MarkMenu, useMarkMenu } from './mark-menu';
import { MentionMirror } from './mention-mirror';
import { optionId } from './mention-popover';
import { mentionBefore, type OpenMention } from './mentions';
import { UnsureMirror, type UnsureText } from './unsure-mirror';
import type { Field, FieldView } from './use-field';
import { useFieldFrame } from './use-field-frame';
import type { MentionList } from './use-mention-list';

const CLOSE_AFTER_BLUR_MS = 120;
/** The key code that some input methods report for keys that they handle themselves. */
const TAKEN_BY_INPUT_METHOD = 229;

interface ComposerTextProps {
  field: Field;
  view: FieldView;
  mention: OpenMention | null;
  list: MentionList;
  unsure: UnsureText | null;
  /** The details that will be hidden from the AI. */
  preview: ComposerPreview;
  placeholder: string | undefined;
  onTyped: () => void;
  onSend: () => void;
  onPaste?: ClipboardEventHandler;
}

export function ComposerText(props: ComposerTextProps) {
  const { field, view, mention, list, unsure, preview, placeholder, onTyped, onSend, onPaste } = props;
  const agents = useAgentsIndex().bySlug;
  const humans = useHumansIndex().byHandle;
  const blurTimer = useRef<ReturnType<typeof setTimeout>>(undefined);
  // Without this, a timer started by the last blur could still call `closeMention` after the
  // component is gone.
  useEffect(() => () => clearTimeout(blurTimer.current), []);

  // Makes one plain Backspace delete a finished mention as a unit. It returns true only if it
  // changed the text, so that the caller suppresses the browser's own deletion only then. Modifier
  // keys, a selection or a mention still being typed keep the normal behavior.
  const removeWholeMention = (event: KeyboardEvent, element: HTMLTextAreaElement): boolean => {
    if (event.key !== 'Backspace' || event.metaKey || event.altKey || event.ctrlKey || mention) return false;
    const { selectionStart, selectionEnd, value } = element;
    if (selectionStart !== selectionEnd) return false;
    const known = (handle: string) => agents.has(handle) || humans.has(handle);
    const start = mentionBefore(value, selectionStart, known);
    if (start === null) return false;
    field.replace(start, selectionStart, '');
    return true;
  };

  // An effect event sees the latest props and state, so the listener below needn't be attached
  // again on every render.
  const onKey = useEffectEvent((event: KeyboardEvent, element: HTMLTextAreaElement) => {
    // An input method handles this key, such as the Enter that ends a composition.
    if (event.isComposing || event.keyCode === TAKEN_BY_INPUT_METHOD) return;
    // The list must come before the Enter check: an Enter that chooses a name would otherwise also
    // send the message.
    if (list.onKey(event)) return;
    if (event.key === 'Enter' && !event.shiftKey) {
      event.preventDefault();
      // A held Enter sends nothing, because it may only have been meant to choose a name from the list.
      if (!event.repeat) onSend();
    } else if (removeWholeMention(event, element)) event.preventDefault();
  });
  // A native listener, since React first copies some thirty properties of every key event.
  useEffect(() => {
    // The mirror variants are siblings before the text area, so switching between them keeps this
    // element and its listener.
    const element = field.ref.current;
    if (!element) return;
    const listen = (event: KeyboardEvent) => onKey(event, element);
    element.addEventListener('keydown', listen);
    return () => element.removeEventListener('keydown', listen);
  }, [field]);

  const frame = useFieldFrame(field);
  const marks = useMarks(preview);
  // Hidden details take precedence over unsure text, and that over plain mentions, so at most one
  // mirror is drawn. `data-mirrored` is set only for the latter two.
  const marked = marks.length > 0;
  const mirror = useRef<MarksMirrorHandle>(null);
  const markMenu = useMarkMenu(mirror);
  // The ARIA attributes refer to the list only while it has candidates, so they never point to an
  // option of an empty list.
  const choosing = mention !== null && list.candidates.length > 0;
  return (
    <div
      ref={frame}
      className="composer-text"
      data-mirrored={(!marked && (unsure || view.marked)) || undefined}
    >
      {marked ? (
        <ComposerMarks ref={mirror} fieldRef={field.ref} preview={preview} spans={marks} />
      ) : unsure ? (
        <UnsureMirror fieldRef={field.ref} {...unsure} />
      ) : (
        view.marked && (
          <MentionMirror fieldRef={field.ref} text={view.marked} agents={agents} humans={humans} />
        )
      )}
      <textarea
        ref={field.ref}
        className="bw-scroll"
        rows={1}
        placeholder={placeholder}
        aria-label={placeholder ?? translate('d1.message')}
        aria-autocomplete="list"
        aria-controls={choosing ? list.id : undefined}
        aria-activedescendant={choosing ? optionId(list.id, list.current) : undefined}
        onInput={({ nativeEvent }) => {
          // Tells `field` whether the change came from an undo, which the text alone doesn't
          // reveal.
          field.changed((nativeEvent as InputEvent).inputType === 'historyUndo');
          onTyped();
        }}
        onCompositionStart={(event) =>
          event.currentTarget.parentElement?.toggleAttribute('data-composing', true)
        }
        onCompositionEnd={(event) => event.currentTarget.parentElement?.removeAttribute('data-composing')}
        onClick={field.moved}
        onSelect={mention ? field.moved : undefined}
        onPaste={onPaste}
        onContextMenu={marked ? markMenu.open : undefined}
        onFocus={() => clearTimeout(blurTimer.current)}
        onBlur={() => {
          // Closing waits 120 ms, and a focus that returns within that time cancels it, so a brief
          // loss of focus doesn't close the mention list.
          blurTimer.current = setTimeout(field.closeMention, CLOSE_AFTER_BLUR_MS);
        }}
      />
      {markMenu.at && <MarkMenu {...markMenu.at} onClose={markMenu.close} />}
    </div>
  );
}
