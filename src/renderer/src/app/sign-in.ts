import type { BolmBridge, BolmConfig } from '@shared/bolm-bridge';
import { withdrawToastOffers } from 'bolm-ui/toast';
import { afterPaint } from '@/lib/after-paint';
import { keepLastPerson } from '@/store/place/saved-views';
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

/** Starts and ends the session when the person signs in or out. The sign-in doesn't wait for the session's code. */
export function followSignIn(config: BolmConfig | undefined, bridge: BolmBridge | undefined): void {
  let changes = 0;
  const enter = async (config: BolmConfig | undefined) => {
    const change = changes;
    if (!config?.token) {
      withdrawToastOffers();
      setState({ phase: 'nosession', loading: false });
      afterPaint(() => void sessionWork());
      return;
    }
    // Load the code that sends requests first. The views are loaded while the service responds.
    const { enterSession } = await sessionWork();
    void loadWorkspaceLayout().catch(() => {});
    if (change === changes) await enterSession(config, config.token, bridge);
  };
  bridge?.onAuthChanged(async () => {
    const change = ++changes;
    if (work) await work.leaveSession();
    else keepLastPerson(null);
    const next = await bridge.getConfig();
    // A newer change starts its own session. Two sessions would each keep a live connection.
    if (change !== changes) return;
    setPlatformConfig(next);
    await enter(next);
  });
  void enter(config);
}

/** Notes whether the person is looking at the window. */
export function setWindowFocused(focused: boolean): void {
  if (work) work.onWindowFocus(focused);
  else setState({ focused });
}
