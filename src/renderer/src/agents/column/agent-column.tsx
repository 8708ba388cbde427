import { type RefObject, useCallback, useEffect, useMemo, useRef, useState } from 'react';
import type { Agent } from '@/lib/records/agents';
import { translate } from '@/lib/texts/translate';
import { isFieldInUse, isWriting } from '@/lib/writing';
import { closeAgentColumn } from '@/store/panels';
import { columnHasEdits } from '@/store/place/column-form';
import { getState, useStore } from '@/store/state';
import { ConfirmDialog } from '@/ui/confirm-dialog';
import { StillSavingQuestion } from '@/ui/still-saving-question';
import { AckQuestion, type PendingAck } from './ack-question';
import { type AgentColumnContext, ColumnContext } from './column-context';
import { PageFrame, type Place } from './page-frame';
import { agentPageStack, agentPageTitle } from './page-stack';
import { useAgentDetail } from './use-agent-detail';
import { useAgentFieldSaver } from './use-agent-field-saver';
import { useColumnEscape } from './use-column-escape';
import { useLeaving } from './use-leaving';
import './column.css';

interface AgentColumnProps {
  agentId: string;
  page?: string;
  versionId?: string;
  /** Changes with every request to open the column, even if it is for the same page. */
  n: number;
}

const opened = (page: string | undefined, request: number): Place => ({
  stack: agentPageStack(page ?? 'overview'),
  direction: 'forward',
  request,
});

/**
 * Moves the focus to the column when its page changes, unless the new page has focused a field or the person is
 * writing outside the column.
 */
function useFocusOnPage(column: RefObject<HTMLElement | null>, { stack, request }: Place): void {
  const page = `${request} ${stack.at(-1)} ${stack.length}`;
  const shown = useRef<number>(undefined);
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs whenever the page changes
  useEffect(() => {
    const sameRequest = shown.current === request;
    shown.current = request;
    // A new request moves the focus unless the person began to write while the column was loading.
    const busy = sameRequest ? isWriting() : isFieldInUse();
    if (busy && !column.current?.contains(document.activeElement)) return;
    const body = column.current?.querySelector('.ap-body');
    if (!body?.contains(document.activeElement)) column.current?.focus({ preventScroll: true });
  }, [page]);
}

function closeIfGone(agentId: string): void {
  const { agents, agentCol } = getState();
  const isShown = agentCol?.kind === 'agent' && agentCol.id === agentId;
  if (isShown && !agents.some(({ id }) => id === agentId) && !columnHasEdits()) closeAgentColumn();
}

/**
 * Returns the agent, and closes the column when the agent is deleted. With unsaved edits, the column stays open, so
 * that the person can still copy their text.
 */
function useAgent(agentId: string): Agent | undefined {
  const listed = useStore(({ agents }) => agents.find((each) => each.id === agentId));
  const [known, setKnown] = useState(listed);
  if (listed && listed !== known) setKnown(listed);
  useEffect(() => closeIfGone(agentId));
  return listed ?? known;
}

/** The column of one agent, which shows one page at a time. */
export function AgentColumn({ agentId, page: requested, versionId, n }: AgentColumnProps) {
  const agent = useAgent(agentId);
  const [place, setPlace] = useState(() => opened(requested, n));
  const [itemKey, setItemKey] = useState<string | null>(null);
  const [ack, setAck] = useState<PendingAck | null>(null);
  if (place.request !== n) {
    setPlace(opened(requested, n));
    setItemKey(null);
  }

  const { detail, loadError, reload, merge } = useAgentDetail(agentId);
  const askAck = useCallback((runtime: string, retry: () => void) => {
    if (getState().contextOrgId !== null) setAck({ runtime, retry });
  }, []);
  const { patch, saving } = useAgentFieldSaver(agentId, merge, askAck);

  const { moves, held } = useLeaving(setPlace, setItemKey);
  const setForm = useCallback<AgentColumnContext['setForm']>(
    (form) => {
      moves.setForm(form);
      // The column of a deleted agent closes once it has no unsaved edits left.
      closeIfGone(agentId);
    },
    [moves, agentId],
  );
  const context = useMemo<AgentColumnContext>(
    () => ({
      ...moves,
      setForm,
      agentId,
      detail: detail && { ...detail, ...saving },
      loadError,
      reload,
      merge,
      patch,
      itemKey,
      versionId: versionId ?? null,
      askAck,
    }),
    [moves, setForm, agentId, detail, saving, loadError, reload, merge, patch, itemKey, versionId, askAck],
  );

  const column = useRef<HTMLElement>(null);
  const page = place.stack.at(-1)!;
  useFocusOnPage(column, place);
  useColumnEscape(column, page === 'overview' ? moves.close : moves.back);

  if (!agent) return null;
  const title = page === 'overview' ? undefined : agentPageTitle(page);
  return (
    <ColumnContext value={context}>
      <section
        ref={column}
        className="agent-col"
        tabIndex={-1}
        aria-label={title ? `${agent.name}, ${translate(title)}` : agent.name}
        data-tour="agent-col"
      >
        <PageFrame
          agent={saving ? { ...agent, ...saving } : agent}
          place={place}
          onBack={moves.back}
          onClose={moves.close}
        />
      </section>
      {held === 'edits' && (
        <ConfirmDialog
          mark="edit"
          title={translate('ac.discardTitle')}
          confirm={translate('edit.discard')}
          cancel={translate('edit.keep')}
          onClose={moves.keep}
          onConfirm={moves.discard}
        >
          {translate('ac.discardText')}
        </ConfirmDialog>
      )}
      {held === 'saving' && (
        <StillSavingQuestion isAwaited={moves.isAwaited} onWait={moves.wait} onLeave={moves.discard} />
      )}
      {ack && <AckQuestion pending={ack} onDone={() => setAck(null)} />}
    </ColumnContext>
  );
}
