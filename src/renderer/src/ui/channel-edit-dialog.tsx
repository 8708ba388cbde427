/*
 * Lets a person change a channel's name and topic, and saves only after comparing the edits with
 * the newest stored channel. The form starts from the channel passed in, and the differences
 * between the two decide whether saving is possible and whether closing asks first. Enter and the
 * save button take the same path through `attempt`, which supplies the busy state and the error
 * for the banner. A failed save leaves the dialog open with the typed text.
 */
import { Button } from 'bolm-ui/button';
import { Dialog } from 'bolm-ui/dialog';
import { TextField } from 'bolm-ui/text-field';
import type { KeyboardEvent } from 'react';
import { isGeneralChannelName } from '@/lib/channel-names';
import type { Channel } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { loadChannelDetails, saveChannel } from '@/store/conversations/channel-settings';
import { correctTyping } from './correct-typing';
import { ErrorBanner } from './error-banner';
import { errorText } from './errors';
import { conflictError } from './save/conflict-error';
import { usePatchForm } from './save/patch-form';
import { useAttempt } from './use-attempt';
import { useDiscardQuestion } from './use-discard-question';

/**
 * Applied last, so characters that are dropped don't count. "#Mein Laden!" loses its "#", becomes
 * "mein-laden!" and ends as "mein-laden". Spaces must turn into hyphens before the filter, which
 * would otherwise delete them and join the words.
 */
const NAME_LENGTH = 40;

/** Turns typed text, which may contain spaces and capitals, into a valid channel name. */
export const channelNameOf = (typed: string): string =>
  typed
    .toLowerCase()
    .replace(/^#/, '')
    .replace(/\s+/g, '-')
    .replace(/[^\p{L}0-9_-]/gu, '')
    .slice(0, NAME_LENGTH);

export function ChannelEditDialog({ channel, onClose }: { channel: Channel; onClose: () => void }) {
  const fixed = isGeneralChannelName(channel.name);
  // A text field needs a string, so a missing topic becomes empty here and turns back into null
  // when saved.
  const stored = { name: channel.name, topic: channel.topic ?? '' };
  const form = usePatchForm(stored);
  const { name, topic } = form.value!;
  const { busy, error, attempt } = useAttempt(errorText, translate('chanEdit.failed'));
  const renamed = !fixed && name !== stored.name;
  // Trimmed on both sides, so adding only spaces at the ends doesn't count as a change.
  const newTopic = topic.trim() !== stored.topic.trim();
  const changed = renamed || newTopic;
  const { leave, question } = useDiscardQuestion(changed, busy);
  const ready = changed && name !== '';

  const save = async () => {
    const newest = await loadChannelDetails(channel.id);
    // If no newest version was loaded, there is nothing to compare, and the save goes ahead with
    // the stored values.
    const fields = newest ? form.conflictsWith(newest) : [];
    if (fields.length > 0) throw conflictError(fields.map((field) => translate(`newChannel.${field}`)));
    // The topic is part of each save, so an unedited one is taken from the newest version. If it
    // went from "A" to "B" meanwhile and only the name was edited, "B" is sent.
    await saveChannel(channel.id, {
      topic: (newTopic ? topic.trim() : (newest ?? stored).topic) || null,
      ...(renamed && { name }),
    });
    onClose();
  };
  const onKeyDown = (event: KeyboardEvent) => {
    // The key doesn't pass through the button, so it has to check `ready` itself.
    if (event.key === 'Enter' && ready) void attempt(save);
  };
  return (
    <Dialog
      title={translate('chanEdit.title', { name: channel.name })}
      size="sm"
      asks
      onClose={() => busy || leave(onClose)}
      footer={
        <>
          <Button variant="ghost" disabled={busy} onClick={onClose}>
            {translate('cancel')}
          </Button>
          <Button variant="primary" loading={busy} disabled={!ready} onClick={() => attempt(save)}>
            {translate('chanEdit.save')}
          </Button>
        </>
      }
    >
      <div className="channel-edit">
        <TextField
          label={translate('newChannel.name')}
          placeholder={translate('newChannel.namePlaceholder')}
          hint={fixed ? translate('chanEdit.fixedName') : undefined}
          disabled={fixed}
          data-autofocus={fixed ? undefined : true}
          value={name}
          // Ignored while saving, because the dialog closes afterwards and the change would be lost.
          {...correctTyping(channelNameOf, (next) => busy || form.set('name', next))}
          onKeyDown={onKeyDown}
        />
        <TextField
          label={translate('newChannel.topic')}
          data-autofocus={fixed || undefined}
          value={topic}
          onChange={(event) => busy || form.set('topic', event.target.value)}
          onKeyDown={onKeyDown}
        />
        <ErrorBanner lead={`${translate('chanEdit.failed')}:`}>{error}</ErrorBanner>
        {question}
      </div>
    </Dialog>
  );
}
