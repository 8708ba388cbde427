/*
 * Shows the opened part of a run in the history: facts, an error or the reason for silence, and
 * buttons that lead elsewhere. The parent passes the status and handles opening the steps, while
 * the texts are derived from the run here. Each message that the run posted gets its own button,
 * whose label and state depend on whether the person can see the conversation.
 */
import { Button } from 'bolm-ui/button';
import { Notice } from 'bolm-ui/notice';
import { ErrorBox } from 'bolm-ui/tools/error-box';
import type { Ref } from 'react';
import type { RunInfo } from '@/lib/records/runs';
import { translate } from '@/lib/texts/translate';
import { httpUrlOrNull, openUrlExternally } from '@/rich-text/links';
import { focusMessageInChannel } from '@/store/conversations/jump-to-message';
import { readTrigger } from '@/triggers/trigger';
import { FactList } from '@/ui/area/area-lines';
import { formatDayTimeLong } from '@/ui/dates';
import { goToMessage } from '@/ui/go-to-message';
import { errorBoxLabels } from '@/ui/tool-labels';
import { type RunStatus, runDuration, runError, runKind, runSteps } from './history-runs';
import { useChannelLabel } from './use-channel-label';

type Post = NonNullable<RunInfo['posted']>[number];

/**
 * Leads to one message that the run posted. The button stays visible but disabled if the
 * conversation can't be named, so the person still learns that something was posted.
 */
function PostButton({ post }: { post: Post }) {
  const { channel_id: channelId, message_id: messageId, thread_root_id: threadRootId } = post;
  const labelOf = useChannelLabel();
  // This check must follow the hook above, since React needs the same hooks on every render.
  // Without both ids there is nothing to jump to.
  if (!channelId || !messageId) return null;
  const name = labelOf(channelId);
  return (
    <Button
      size="sm"
      icon="thread"
      disabled={name === null}
      onClick={() => {
        // A reply is reached through its thread, so it needs the id of the thread's first message
        // as well.
        if (threadRootId) void goToMessage({ channelId, messageId, threadRootId });
        else focusMessageInChannel(channelId, messageId);
      }}
    >
      {name === null ? translate('activity.postedElsewhere') : translate('activity.postedIn', { name })}
    </Button>
  );
}

interface RunDetailsProps {
  run: RunInfo;
  /**
   * Passed in rather than derived again, so that the details agree with the row above them.
   */
  status: RunStatus;
  onSteps: () => void;
  stepsRef?: Ref<HTMLButtonElement>;
}

export function RunDetails({ run, status, onSteps, stepsRef }: RunDetailsProps) {
  // Empty parts drop out: a running run may show just its steps, and with neither part the whole
  // row of facts is left out.
  const took = [runDuration(run), runSteps(run)].filter(Boolean).join(' · ');
  // Null unless the trigger's address is an http address, in which case the button for the
  // original isn't rendered.
  const original = httpUrlOrNull(readTrigger(run.trigger)?.url);
  // Anything but a text is treated as no reason, and the notice then uses its general wording.
  const reason = typeof run.silent_reason === 'string' ? run.silent_reason : '';
  return (
    <>
      <FactList
        rows={[
          [translate('ac.act.via'), runKind(run)],
          [translate('ac.act.started'), formatDayTimeLong(run.started_at)],
          ...(took ? [[translate('ac.act.took'), took] as const] : []),
        ]}
      />
      {status !== 'stopped' && run.error && <ErrorBox error={runError(run)} labels={errorBoxLabels()} />}
      {status === 'silent' && (
        <Notice icon="bellOff">
          {reason ? translate('activity.silentWhy', { reason }) : translate('activity.silent')}
        </Notice>
      )}
      <div className="ap-run-actions">
        <Button ref={stepsRef} size="sm" icon="history" onClick={onSteps}>
          {translate('ac.act.openSteps')}
        </Button>
        {run.posted?.map((post) => (
          <PostButton key={`${post.channel_id} ${post.message_id}`} post={post} />
        ))}
        {original && (
          <Button size="sm" icon="external" onClick={() => openUrlExternally(original)}>
            {translate('activity.original')}
          </Button>
        )}
      </div>
    </>
  );
}
