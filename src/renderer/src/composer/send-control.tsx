import { SendButton } from 'bolm-ui/chat/composer-card';
import { useEffect, useRef } from 'react';
import { translate } from '@/lib/texts/translate';
import { useAgentsIndex } from '@/ui/people';
import { tooLongText } from './upload-tray';
import { hasAny, type UploadDraft } from './uploads';
import { type Field, useIsBlank } from './use-field';

/** The agents of a place whose work the person may stop. */
export interface StopWork {
  ids: readonly string[];
  stop: () => void;
}

interface SendControlProps {
  field: Field;
  drafts: readonly UploadDraft[];
  /** The text's length if it is too long, else null. */
  tooLong: number | null;
  toCome?: boolean;
  stop: StopWork | undefined;
  onSend: () => void;
}

/** For this long after the Stop button has replaced Send, it ignores clicks: they were meant for Send. */
const STOP_AFTER_MS = 800;

export const maySend = (blank: boolean, drafts: readonly UploadDraft[], tooLong: number | null) =>
  tooLong === null && !hasAny(drafts, 'uploading') && (!blank || hasAny(drafts, 'done'));

/** Shows the button that sends or stops. It watches the text itself, so that the first key press renders only this. */
export function SendControl({ field, drafts, tooLong, toCome, stop, onSend }: SendControlProps) {
  const blank = useIsBlank(field);
  const agents = useAgentsIndex();
  const canSend = !toCome && maySend(blank, drafts, tooLong);
  const hasFiles = drafts.some(({ state }) => state !== 'error');
  const canStop = blank && !hasFiles && stop !== undefined && stop.ids.length > 0;
  const sendUntil = useRef(Number.NEGATIVE_INFINITY);
  useEffect(() => {
    if (canStop) return;
    return () => {
      sendUntil.current = performance.now();
    };
  }, [canStop]);

  const label = () => {
    if (canStop) {
      const name = stop.ids.flatMap((id) => agents.byId.get(id)?.name ?? []).join(', ');
      return name ? translate('d1.stopFor', { name }) : translate('d1.stop');
    }
    if (tooLong !== null) return tooLongText(tooLong);
    return translate(hasAny(drafts, 'uploading') ? 'attach.waitUpload' : 'chat.send');
  };
  return (
    <SendButton
      mode={canSend ? 'send' : canStop ? 'stop' : 'idle'}
      label={label()}
      shortcut={canSend ? '↵' : undefined}
      onClick={() => {
        if (!canStop) onSend();
        else if (performance.now() - sendUntil.current > STOP_AFTER_MS) stop.stop();
        field.focus();
      }}
    />
  );
}
