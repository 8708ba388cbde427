import type { BolmBridge, BolmConfig } from '@shared/bolm-bridge';
import { withdrawToastOffers } from 'bolm-ui/toast';
import { afterPicture } from '@/lib/after-picture';
import { keepLastPerson } from '@/store/saved-views';
import { setPlatformConfig, setState } from '@/store/state';
import { loadSessionWork, loadWorkspaceLayout } from './load-session';

type SessionWork = typeof import('./session-work');

let work: SessionWork | undefined;

async function sessionWork(): Promise<SessionWork> {
  const loaded = await loadSessionWork();
  if (!work) {
    work = loaded;
    work.startPageTasks(window.bolmBridge);
  }
  return work;
}

/** Follows who is signed in. The sign-in's own first picture waits for nothing that only a session needs. */
export function followSignIn(config: BolmConfig | undefined, bridge: BolmBridge | undefined): void {
  let changes = 0;
  const enter = async (config: BolmConfig | undefined) => {
    const change = changes;
    if (!config?.token) {
      withdrawToastOffers();
      setState({ phase: 'nosession', loading: false });
      afterPicture(() => void sessionWork());
      return;
    }
    // What asks the service comes first, the views while it answers.
    const { enterSession } = await sessionWork();
    void loadWorkspaceLayout().catch(() => {});
    if (change === changes) await enterSession(config, config.token, bridge);
  };
  bridge?.onAuthChanged(async () => {
    const change = ++changes;
    if (work) await work.leaveSession();
    else keepLastPerson(null);
    const next = await bridge.getConfig();
    // Two sessions at once would each keep a live connection.
    if (change !== changes) return;
    setPlatformConfig(next);
    await enter(next);
  });
  void enter(config);
}

/** Whether the window has the person's attention. */
export function tellFocus(focused: boolean): void {
  if (work) work.onWindowFocus(focused);
  else setState({ focused });
}
