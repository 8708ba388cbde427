/*
 * Renders the rows at the top of the sidebar, one for each main view that is available.
 * SidebarAreas settles which rows exist, and each SidebarArea then reads its own current mark from
 * the store and opens its view on a click. The threads row is special: it also carries an unread
 * count and a count of failed runs.
 */
import { runErrorTexts } from 'bolm-ui/runs/run-error-list';
import { countRunErrors } from 'bolm-ui/runs/run-errors';
import { SidebarItem } from 'bolm-ui/sidebar';
import { currentLang, translate } from '@/lib/texts/translate';
import { threadUnreadTotal } from '@/rules/thread-list';
import { MAIN_VIEW_IDS, MAIN_VIEWS, type MainViewId } from '@/store/main-views';
import { openMainView } from '@/store/panels';
import { useStore } from '@/store/state';

const threadsName = (unread: number): string =>
  unread === 0 ? translate('threads.open') : translate('threads.badge', { n: unread });

function SidebarArea({ id }: { id: MainViewId }) {
  const { icon, label, flag } = MAIN_VIEWS[id];
  // While an agent's conversation is awaited, that agent's row in the sidebar is the active one,
  // so no area is marked beside it.
  const current = useStore((state) => state[flag] && state.awaitedAgentId === null);
  const isInbox = id === 'threads';
  // The other areas select a constant 0, so changes to the thread list don't alter their values.
  const unread = useStore((state) => (isInbox ? threadUnreadTotal(state.threadList) : 0));
  const failed = useStore((state) => (isInbox ? countRunErrors(state.runErrors) : 0));
  // Stays undefined at zero, so that filter(Boolean) drops it and the accessible name has no
  // trailing comma.
  const failedText = failed > 0 ? runErrorTexts[currentLang()].count(failed) : undefined;
  return (
    <SidebarItem
      data-row
      data-tour={id === 'modules' ? 'modules' : undefined}
      icon={icon}
      label={translate(label)}
      aria-label={isInbox ? [threadsName(unread), failedText].filter(Boolean).join(', ') : undefined}
      current={current}
      unread={unread > 0}
      count={unread}
      alerts={failed}
      alertsLabel={failedText}
      onClick={() => openMainView(id)}
    />
  );
}

export function SidebarAreas() {
  const noInbox = useStore((state) => state.threadList.missing);
  // Only the threads row can be dropped, namely when the store reports its list as missing.
  const shown = MAIN_VIEW_IDS.filter((id) => !(id === 'threads' && noInbox));
  return (
    <div className="side-top">
      {shown.map((id) => (
        <SidebarArea key={id} id={id} />
      ))}
    </div>
  );
}
