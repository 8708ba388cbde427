/*
 * Shows the settings page that lists previews by agent and lets the person delete them singly or
 * all ended ones at once. `usePreviewList` owns the records, and `usePreviewRequests` gets that
 * same object, so a finished action changes the list that is on screen. Deleting takes two steps:
 * a menu only stores what to ask about in `deleting` or `purging`, and the matching dialog starts
 * the request once confirmed. Both dialogs compare what was stored with the current list on each
 * render, so they follow changes that arrive while they are open.
 */
import { MenuItem } from 'bolm-ui/menu';
import { Fragment } from 'react';
import type { Preview } from '@/lib/records/previews';
import { translate } from '@/lib/texts/translate';
import { previewTitle } from '@/previews/preview-rules';
import { useStore } from '@/store/state';
import { AgentAvatar } from '@/ui/agent-avatar';
import { ConfirmDialog } from '@/ui/confirm-dialog';
import { ErrorBanner } from '@/ui/error-banner';
import { useKnownAgents } from '@/ui/known-agents';
import { SectionError } from '@/ui/section-states';
import { SettingsCard, SettingsEmpty, SettingsGroupHead, SettingsPageHead } from '@/ui/settings-rows';
import { SectionSkeleton } from '@/ui/skeletons';
import { amountText, groupPreviews, hasEnded, minutesText } from './preview-groups';
import { PreviewRow } from './preview-row';
import { usePreviewList } from './use-preview-list';
import { type PreviewRequests, usePreviewRequests } from './use-preview-requests';
import './texts';
import './previews.css';

/** Previews stop after this time without a visit. Assumed, like `ARCHIVE_DAYS`, until the service sends its limits. */
const IDLE_MINUTES = 120;
const ARCHIVE_DAYS = 30;

interface QuestionProps {
  previews: readonly Preview[];
  requests: PreviewRequests;
}

/**
 * Renders nothing unless the stored preview is still in the list. It uses the list's record rather
 * than the stored one, so the title and the warning match the present status.
 */
function DeleteQuestion({ previews, requests }: QuestionProps) {
  const { deleting, setDeleting, remove } = requests;
  // The preview may have been deleted in the meantime.
  const preview = previews.find(({ id }) => id === deleting?.id);
  if (!preview) return null;
  // Only a running server gets the text that says it will be stopped. A live static preview gets
  // the general one.
  const runs = preview.kind === 'server' && preview.status === 'live';
  return (
    <ConfirmDialog
      mark="trash"
      title={translate('previews.deleteTitle', { title: previewTitle(preview) })}
      confirm={translate('previews.delete')}
      onClose={() => setDeleting(null)}
      onConfirm={() => remove(preview)}
    >
      {translate(runs ? 'previews.deleteTextLive' : 'previews.deleteText')}
    </ConfirmDialog>
  );
}

/**
 * Asks about the previews that were marked when the menu item was chosen and are still ended. If
 * two were marked and one is live again, the title counts 1 and only that one is passed to
 * `purge`.
 */
function PurgeQuestion({ previews, requests }: QuestionProps) {
  const { purging, setPurging, purge } = requests;
  // Leaves out previews that are running again, and those that stopped only after the question appeared.
  const ended = previews.filter((one) => hasEnded(one) && purging.some(({ id }) => id === one.id));
  // An empty `purging` means that the question is closed. The dialog also disappears when none of
  // the marked previews is left to delete.
  if (ended.length === 0) return null;
  return (
    <ConfirmDialog
      mark="trash"
      title={translate('previews.deleteEndedTitle', { n: ended.length })}
      confirm={translate('previews.deleteEnded')}
      onClose={() => setPurging([])}
      onConfirm={() => purge(ended)}
    >
      {translate('previews.deleteEndedText')}
    </ConfirmDialog>
  );
}

function PreviewsPage() {
  const previewList = usePreviewList();
  const { list, error, load } = previewList;
  const requests = usePreviewRequests(previewList);
  const agents = useKnownAgents().byId;
  const open = useStore((state) => state.previewPanelId);
  // Until the first answer arrives this is empty, so neither the question dialogs nor the menu
  // item for ended previews appear.
  const previews = list?.previews ?? [];
  const ended = previews.filter(hasEnded);

  // The list is checked before the error. A failed reload therefore keeps the rows and shows a
  // banner above them, and the full error section appears only if nothing has been loaded yet.
  const content = () => {
    if (!list) {
      if (!error) return <SectionSkeleton />;
      return (
        <SectionError
          error={error}
          title={translate('previews.loadFailed')}
          unavailableTitle={translate('previews.unavailable')}
          onRetry={() => void load()}
        />
      );
    }
    // Reached only with a loaded list, so the hint about having no previews can't appear during
    // loading or after a failed first load.
    if (previews.length === 0) {
      return (
        <SettingsCard>
          <SettingsEmpty>{translate('previews.none')}</SettingsEmpty>
        </SettingsCard>
      );
    }
    return groupPreviews(previews, agents).map(({ agentId, name, previews: own }) => (
      <Fragment key={agentId}>
        <SettingsGroupHead count={own.length}>
          <span className="pvs-agent">
            <AgentAvatar agentId={agentId} size={18} still />
            <span>{name}</span>
          </span>
        </SettingsGroupHead>
        <SettingsCard>
          {own.map((preview) => (
            <PreviewRow
              key={preview.id}
              preview={preview}
              current={preview.id === open}
              requests={requests}
            />
          ))}
        </SettingsCard>
      </Fragment>
    ));
  };

  // The introduction is left out when loading failed without any list, as the limits would then be
  // mere assumptions. During the first load it uses the constants, which give 2 hours and 30 days.
  return (
    <>
      <SettingsPageHead
        title={translate('settings.previews')}
        count={previews.length}
        sub={
          (list || error === null) &&
          translate('previews.intro', {
            idle: minutesText(list?.idle_minutes ?? IDLE_MINUTES),
            days: amountText(list?.archive_days ?? ARCHIVE_DAYS),
          })
        }
        menu={
          ended.length > 0 && (
            <MenuItem
              icon="trash"
              tone="danger"
              disabled={requests.busy !== null}
              onSelect={() => requests.setPurging(ended)}
            >
              {translate('previews.deleteEnded')}
            </MenuItem>
          )
        }
      />
      {list && error !== null && <ErrorBanner onRetry={() => void load()}>{error}</ErrorBanner>}
      {content()}
      <DeleteQuestion previews={previews} requests={requests} />
      <PurgeQuestion previews={previews} requests={requests} />
    </>
  );
}

/** Starts with a new state in each context, so that a question from one can't delete previews in another. */
export function PreviewsSettingsPage() {
  // The list hook doesn't react to a change of context by itself. A new key mounts the page again,
  // which loads the new list and clears both questions.
  const context = useStore((state) => state.contextOrgId);
  return <PreviewsPage key={context} />;
}
