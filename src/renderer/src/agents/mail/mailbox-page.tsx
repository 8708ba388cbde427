/*
 * Connects the mailbox editor to the page of an agent: it loads, picks the first selection, saves,
 * discards and removes. Saving and removing both go through run, which supplies the busy flag and
 * the failure shown above the form. A successful removal finishes the page, and so does a save,
 * unless the mailbox reports an error or was edited meanwhile.
 */
import { Button } from 'bolm-ui/button';
import { useLayoutEffect, useRef, useState } from 'react';
import type { Agent } from '@/lib/records/agents';
import { translate } from '@/lib/texts/translate';
import { ConfirmDialog } from '@/ui/confirm-dialog';
import { ErrorBanner } from '@/ui/error-banner';
import { useCol } from '../column/column-context';
import { AgentPaneScroll, AgentSaveBar } from '../column/pane';
import { useAgentPageDirty } from '../column/use-agent-page-dirty';
import { useFinishPage } from '../column/use-finish-page';
import { usePageWork } from '../column/use-page-work';
import { MailLoading } from './mail-loading';
import { MailboxForm } from './mailbox-form';
import { type MailboxEditor, useMailboxEditor } from './use-mailbox-editor';
import './texts';

/** Selects the mailbox for which the page was opened, or starts a new one. */
function useFirstMailbox({ loaded, loadError, legacy, mailboxes, select }: MailboxEditor): void {
  const { itemKey } = useCol();
  // A ref and not state, because setting it must not cause another render.
  const begun = useRef(false);
  // Without a dependency list this runs after each render, until the list has arrived. As a layout
  // effect it selects before the browser paints, so the mailbox that the editor opens by default
  // doesn't flash up. A failed load leaves begun false, so a later successful reload still
  // selects.
  useLayoutEffect(() => {
    if (!loaded || loadError || begun.current) return;
    begun.current = true;
    // Without a key, a legacy list opens its first mailbox, and any other list starts a new one.
    select(itemKey || (legacy ? (mailboxes[0]?.id ?? null) : null));
  });
}

/** The page on which the person sets up one of the agent's mailboxes. */
export function AgentMailboxPage({ agent }: { agent: Agent }) {
  const editor = useMailboxEditor(agent.id);
  const { mailbox, valid } = editor;
  const finish = useFinishPage();
  const { busy, failure, run, forgive } = usePageWork();
  const [asking, setAsking] = useState(false);
  // A draft without an address can't be saved, so it doesn't count as unsaved work on this page.
  const dirty = editor.dirty && editor.filled;
  useFirstMailbox(editor);

  const save = () => {
    // The save bar's button is disabled for an invalid draft, but useAgentPageDirty gets this
    // function too.
    if (!valid) return;
    void run(async () => {
      const answer = await editor.save();
      if (!answer) return;
      const { saved, writtenOn } = answer;
      // The mailbox is stored but doesn't work. Stay on the page, so that the person can correct it.
      if (saved.state === 'error') throw new Error(saved.last_error || translate('mail.stateError'));
      // After edits during the save, stay on the page: the bar shows that they aren't saved.
      if (!writtenOn) finish(translate('ac.saved'));
    });
  };
  const remove = () => {
    // Close the question first, so that it can't be confirmed a second time while the removal
    // runs.
    setAsking(false);
    void run(async () => {
      await editor.remove();
      finish(translate('ac.mail.removed'));
    });
  };
  useAgentPageDirty(dirty, save, busy);

  if (!editor.loaded || editor.loadError) return <MailLoading editor={editor} />;
  return (
    <AgentPaneScroll
      bar={
        <AgentSaveBar
          dirty={dirty}
          busy={busy}
          disabled={!valid}
          onSave={save}
          onDiscard={() => {
            forgive();
            // Selecting the same id again rebuilds the draft from the list, which drops the edits.
            // For a new mailbox the id is null, and the form returns to its defaults.
            editor.select(editor.selectedId);
          }}
        />
      }
    >
      <ErrorBanner>{failure}</ErrorBanner>
      <MailboxForm editor={editor} agentName={agent.name} busy={busy} />
      {mailbox && (
        <Button
          className="mail-remove"
          variant="ghost"
          icon="trash"
          disabled={busy}
          onClick={() => setAsking(true)}
        >
          {translate('ac.mail.remove')}
        </Button>
      )}
      {mailbox && asking && (
        <ConfirmDialog
          mark="mail"
          title={translate('ac.mail.removeTitle', { address: mailbox.address })}
          confirm={translate('ac.mail.removeConfirm')}
          onClose={() => setAsking(false)}
          onConfirm={remove}
        >
          {translate('ac.mail.removeText', { name: agent.name })}
        </ConfirmDialog>
      )}
    </AgentPaneScroll>
  );
}
