import { runErrorTexts } from 'bolm-ui/runs/run-error-list';
import { countRunErrors } from 'bolm-ui/runs/run-errors';
import { SidebarItem } from 'bolm-ui/sidebar';
import { AREA_IDS, type AreaId, areaViews } from '@/app/areas';
import { threadUnreadTotal } from '@/areas/threads/thread-list';
import { currentLang, translate } from '@/lib/texts/translate';
import {
  openBoardView,
  openFilesView,
  openMemoryView,
  openModulesView,
  openThreadsView,
} from '@/store/panels';
import { useStore } from '@/store/state';

export interface WorkArea {
  icon: string;
  label: string;
  flag: 'threadsOpen' | 'boardOpen' | 'filesOpen' | 'memoryOpen' | 'modulesOpen';
  open: () => void;
}

export const WORK_AREAS: Record<AreaId, WorkArea> = {
  threads: { icon: 'thread', label: 'threads.open', flag: 'threadsOpen', open: openThreadsView },
  board: { icon: 'board', label: 'board.open', flag: 'boardOpen', open: openBoardView },
  files: { icon: 'file', label: 'files.open', flag: 'filesOpen', open: openFilesView },
  memory: { icon: 'memory', label: 'memory.open', flag: 'memoryOpen', open: openMemoryView },
  modules: { icon: 'plug', label: 'arm.open', flag: 'modulesOpen', open: openModulesView },
};

function threadsName(unread: number): string {
  if (unread === 0) return translate('threads.open');
  return unread === 1 ? translate('threads.badge1') : translate('threads.badge', { n: unread });
}

function SidebarArea({ id }: { id: AreaId }) {
  const { icon, label, flag, open } = WORK_AREAS[id];
  const current = useStore((state) => state[flag]);
  const isInbox = id === 'threads';
  const unread = useStore((state) => (isInbox ? threadUnreadTotal(state.threadList) : 0));
  const failed = useStore((state) => (isInbox ? countRunErrors(state.runErrors) : 0));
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
      onClick={open}
    />
  );
}

export function SidebarAreas() {
  const noInbox = useStore((state) => state.threadList.missing);
  const shown = AREA_IDS.filter((id) => areaViews[id] && !(id === 'threads' && noInbox));
  if (shown.length === 0) return null;
  return (
    <div className="side-top">
      {shown.map((id) => (
        <SidebarArea key={id} id={id} />
      ))}
    </div>
  );
}
