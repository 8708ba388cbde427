/*
 * Builds the island's view of one approval request: who asks, for what, how much time is left and
 * how many other requests wait. `approvalView` sets up the panel, and `Decision` sends the answer
 * as a `decide` action with the request's id. The text and the second button share the state from
 * `useReading`, so that button reads on first and allows only once nothing is unread.
 */
import type { IslandApproval, IslandState } from '@shared/ipc/kinds/island';
import { useIgnoreHastyClicks } from 'bolm-ui/ignore-hasty-clicks';
import { agentCompact } from './compact';
import { IslandButton, IslandCat, IslandPulse } from './pieces';
import { SummaryText, summaryLines, useReading } from './summary';
import { islandCountdown } from './times';
import { useWindowPlace } from './use-window-place';
import { type IslandView, nameOf, type ViewContext } from './view';

export function approvalView(state: IslandState, approval: IslandApproval, context: ViewContext): IslandView {
  const { t, now } = context;
  const { id, agentId, action, summary, expiresAt, error } = approval;
  const asks = t('island.asks', { name: nameOf(state, context, agentId, approval.name) });
  const more = state.approvalsMore;
  // The height of 204 covers a summary of up to two lines. Each further line adds 18 and an error
  // adds 20, so five lines with an error give 204 + 20 + 54 = 278.
  return {
    label: asks,
    open: true,
    compact: agentCompact(state, agentId, 'waiting'),
    panel: {
      h: 204 + (error ? 20 : 0) + 18 * Math.max(0, summaryLines(summary) - 2),
      w: 460,
      lead: (
        <>
          <IslandPulse tone="wait" />
          {t('island.approval')}
        </>
      ),
      trail: t('island.expires', { time: islandCountdown(expiresAt - now) }),
      body: (
        <>
          <div className="isl-main">
            <IslandCat
              id={agentId}
              look={state.looks[agentId]}
              size={30}
              mood="waiting"
              calm={state.reduce}
            />
            <div className="isl-lines">
              <b>{asks}</b>
              {/* Names the action, because the summary may be only a path, which could be read, written or deleted. */}
              <span>{t('island.wants', { action, when: t('island.asksSub') })}</span>
            </div>
          </div>
          <Decision key={`${id} ${summary}`} approval={approval} context={context} />
          {error && <div className="isl-failed">{t('island.decideFailed')}</div>}
          <div className="isl-elsewhere">
            {more === 0
              ? t('island.elsewhere')
              : t(more === 1 ? 'island.moreAsks1' : 'island.moreAsks', { n: more })}
          </div>
        </>
      ),
    },
  };
}

/**
 * The buttons that allow or deny an action. They ignore clicks until the request has been visible and still for a
 * moment, and the person can't allow it before they have scrolled through all of its text.
 */
function Decision({ approval, context }: { approval: IslandApproval; context: ViewContext }) {
  const { id, summary, busy } = approval;
  const { t, act, aside } = context;
  // This state belongs to one request and one text: `approvalView` builds the component's key from
  // both, so a changed summary mounts it anew and has to be read again.
  const { unread, readOn, ...text } = useReading();
  // Lists what must stay the same for a click to count. If the request, its text, `aside` or the
  // window's place changes, the string changes too, and the wait starts again.
  const about = JSON.stringify([id, summary, aside, useWindowPlace()]);
  const decide = (allow: boolean) => act({ type: 'decide', id, allow });
  // Denying doesn't depend on having read the text. The second button adds `unread` to its string,
  // so when it turns from reading on to allowing, a quick further click isn't taken as consent.
  return (
    <>
      <SummaryText text={summary} {...text} />
      <div className="isl-decision">
        <IslandButton ref={useIgnoreHastyClicks(about)} wide busy={busy} onPress={() => decide(false)}>
          {t('island.deny')}
        </IslandButton>
        <IslandButton
          ref={useIgnoreHastyClicks(`${unread} ${about}`)}
          wide
          variant="primary"
          busy={busy}
          onPress={() => (unread ? readOn() : decide(true))}
        >
          {t(unread ? 'island.readOn' : 'island.allow')}
        </IslandButton>
      </div>
    </>
  );
}
