import type { BolmBridge, BolmConfig } from '@shared/bolm-bridge';
import { afterPicture } from '@/lib/after-picture';
import { setPlatformConfig, setState } from '@/store/state';
import { loadWorkspaceLayout } from './root';

type SessionWork = typeof import('./session-work');

let work: SessionWork | undefined;
let loading: Promise<SessionWork> | undefined;

function loadSessionWork(): Promise<SessionWork> {
  loading ??= import('./session-work').then((loaded) => {
    work = loaded;
    work.startPageTasks(window.bolmBridge);
    return work;
  });
  // Another try asks anew.
  loading.catch(() => {
    loading = undefined;
  });
  return loading;
}

/** Follows who is signed in. The sign-in's own first picture waits for nothing that only a session needs. */
export function followSignIn(config: BolmConfig | undefined, bridge: BolmBridge | undefined): void {
  let changes = 0;
  const enter = async (config: BolmConfig | undefined) => {
    const change = changes;
    if (!config?.token) {
      setState({ phase: 'nosession', loading: false });
      afterPicture(() => void loadSessionWork());
      return;
    }
    // What asks the service comes first, the views while it answers.
    const { enterSession } = await loadSessionWork();
    void loadWorkspaceLayout().catch(() => {});
    if (change === changes) await enterSession(config, config.token, bridge);
  };
  bridge?.onAuthChanged(async () => {
    const change = ++changes;
    work?.endSession();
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
