/*
 * Shows a file that an agent offers, with buttons to save it or, once it is saved here, to reveal
 * it. The time of the save is one piece of state with three sources: a lookup of earlier
 * downloads, the store's event for a finished download, and the card's own save. That state
 * decides the status line, the facts and which buttons appear. If the file can't be revealed, the
 * state is cleared, so the card offers saving again.
 */
import { Button } from 'bolm-ui/button';
import { MessageCard } from 'bolm-ui/chat/message-card';
import { formatBytes } from 'bolm-ui/format';
import { Icon } from 'bolm-ui/icon';
import { showToast } from 'bolm-ui/toast';
import { useEffect, useState } from 'react';
import { type DeviceFileMeta, deviceFileStatus } from '@/attachments/device-file';
import { revealLabel } from '@/attachments/file-rules';
import type { Message } from '@/lib/records/messages';
import { currentLang, translate } from '@/lib/texts/translate';
import {
  hasDownloadManager,
  lookupDownloads,
  onDownloadSaved,
  revealDownload,
  saveAttachmentToDevice,
} from '@/store/sending/attachments';
import { useStore } from '@/store/state';
import { formatClock } from '@/ui/dates';
import { errorText } from '@/ui/errors';
import { useKnownAgents } from '@/ui/known-agents';
import { useLoad } from '@/ui/use-load';
import '@/attachments/device-file-texts';

/** Returns the time at which the file was saved on this computer, by this card or any other view; null if it wasn't. */
function useSavedHere(messageId: string) {
  const [savedAt, setSavedAt] = useState<string | null>(null);
  const savedNow = () => setSavedAt(new Date().toISOString());
  // Clears the time before the lookup, so that a card which gets another message doesn't show the
  // save of the previous one.
  useLoad(messageId, async (isLatest) => {
    setSavedAt(null);
    const { [messageId]: saved } = await lookupDownloads([messageId]);
    // A save or an event may set the time while the lookup is running. The updater keeps that
    // time, and the check drops an answer that a later load has overtaken.
    if (saved && isLatest()) setSavedAt((last) => last ?? saved.at);
  });
  // The effect returns what the subscription returns, so React ends the old subscription when the
  // message id changes or the card goes away.
  useEffect(
    () => onDownloadSaved((id) => id === messageId && setSavedAt(new Date().toISOString())),
    [messageId],
  );
  return { savedAt, savedNow, forget: () => setSavedAt(null) };
}

type Status = ReturnType<typeof deviceFileStatus>;

/**
 * The text key is built from the target, so each target value needs a text of its own.
 */
const targetText = (file: DeviceFileMeta) =>
  translate(`deviceFile.target.${file.target}`, { device: file.device_name ?? '' });

/** Says where the file has been saved, or else which device it is meant for. */
function statusLine(file: DeviceFileMeta, { last }: Status, savedAt: string | null): string {
  // A save on this computer takes precedence over a save elsewhere, even a later one.
  if (savedAt) return `${translate('deviceFile.savedHere')} · ${formatClock(savedAt)}`;
  if (!last) return translate('deviceFile.forTarget', { target: targetText(file) });
  const where = last.device_name
    ? translate('deviceFile.savedOnNamed', { device: last.device_name })
    : translate('deviceFile.savedOn', { device: translate(`deviceFile.device.${last.device}`) });
  // An automatic save gets a remark in brackets at the end. With the device name “Studio”, the
  // line reads: saved on Studio, the time, then the remark.
  const unasked = last.via === 'auto' ? ` (${translate('deviceFile.savedAuto')})` : '';
  return `${where} · ${formatClock(last.at)}${unasked}`;
}

/** Replaces the system's technical message for a full disk. */
const failureText = (error = '') =>
  error.startsWith('ENOSPC') ? translate('deviceFile.full') : errorText(error);

/** Offers a file that an agent would like to save on one of the person's devices. */
export function DeviceFileCard({ message, file }: { message: Message; file: DeviceFileMeta }) {
  const { savedAt, savedNow, forget } = useSavedHere(message.id);
  const [saving, setSaving] = useState<'downloads' | 'as' | null>(null);
  const myId = useStore((state) => state.profile?.user.id);
  const agent = useKnownAgents().byId.get(file.agent_id);
  const agentName = agent?.name ?? (message.author.name || translate('deviceFile.agent'));
  // The file counts as someone else's only if both user ids are known and differ. While the
  // profile hasn't loaded, or if the file names no user, it counts as the person's own.
  const mine = !file.user_id || !myId || file.user_id === myId;
  const status = deviceFileStatus(file, { here: 'desktop', mine, savedHere: savedAt !== null });

  const failed = (description: string) =>
    showToast({ tone: 'error', title: translate('deviceFile.failed'), description });
  const save = async (where: 'downloads' | 'as') => {
    // Looks the attachment up at the click, because the message may no longer contain it. The
    // card's metadata alone isn't enough for the save.
    const attachment = message.attachments?.find(({ id }) => id === file.attachment_id);
    if (!attachment) return failed(translate('deviceFile.missing'));
    setSaving(where);
    const options = { saveAs: where === 'as', agentId: file.agent_id, agentName };
    // Only “saved” and “error” have an effect of their own. After any other result the buttons
    // just become usable again, without a toast.
    const { result, error } = await saveAttachmentToDevice(message.id, attachment, options);
    if (result === 'saved') savedNow();
    if (result === 'error') failed(failureText(error));
    setSaving(null);
  };
  const reveal = async () => {
    // Forgetting the save makes the status count as not saved here at the next render, which
    // replaces the reveal button with the save buttons.
    if (await revealDownload(message.id)) return;
    forget();
    showToast({ tone: 'info', title: translate('deviceFile.missing') });
  };
  // While either save is running, both buttons are disabled, so the two can't overlap. Only the
  // one that was clicked shows the progress.
  const saveButton = (where: 'downloads' | 'as') => (
    <Button
      variant={where === 'as' ? 'secondary' : 'primary'}
      loading={saving === where}
      disabled={saving !== null}
      onClick={() => void save(where)}
    >
      {translate(where === 'as' ? 'deviceFile.saveAs' : 'deviceFile.save')}
    </Button>
  );
  // Without a download manager, a saved file has no button at all, and an unsaved one has only the
  // plain save.
  const actions = savedAt ? (
    hasDownloadManager() && (
      <Button icon="folder" onClick={() => void reveal()}>
        {revealLabel()}
      </Button>
    )
  ) : (
    <>
      {hasDownloadManager() && saveButton('as')}
      {saveButton('downloads')}
    </>
  );
  // Size, folder and the note about another device help to decide on a save, so they disappear
  // once the file is saved here. The buttons also depend on the computed status, which can
  // withhold them.
  return (
    <MessageCard
      className="device-file-card"
      state={status.state}
      art={<Icon name="download" size={20} />}
      title={translate('deviceFile.title', { name: agentName, file: file.name })}
      status={statusLine(file, status, savedAt)}
      statusTone={savedAt ? 'ok' : undefined}
      facts={
        savedAt
          ? undefined
          : [
              {
                key: translate('deviceFile.fact.size'),
                value: formatBytes(file.size, currentLang()),
                icon: 'file',
              },
              {
                key: translate('deviceFile.fact.folder'),
                value: translate('deviceFile.folder.downloads'),
                icon: 'download',
              },
            ]
      }
      note={
        !savedAt && !status.meantHere && translate('deviceFile.otherDevice', { target: targetText(file) })
      }
      actions={status.actionable && actions}
    />
  );
}
