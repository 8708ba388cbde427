import type { SetupFlow } from '@/lib/records/setup';

const OPEN_SETUP_FLOW = 'bolm:open-setup-flow';

export interface SetupFlowRequest {
  open: SetupFlow;
  /** Must be called once the person has closed the setup screen. */
  done: () => void;
}

/** Opens a setup screen, which the page's root renders. Resolves once the person has closed it. */
export const openSetupFlow = (open: SetupFlow): Promise<void> =>
  new Promise((done) => {
    window.dispatchEvent(new CustomEvent<SetupFlowRequest>(OPEN_SETUP_FLOW, { detail: { open, done } }));
  });

export function onOpenSetupFlow(listener: (request: SetupFlowRequest) => void): () => void {
  const hear = (event: Event) => listener((event as CustomEvent<SetupFlowRequest>).detail);
  window.addEventListener(OPEN_SETUP_FLOW, hear);
  return () => window.removeEventListener(OPEN_SETUP_FLOW, hear);
}
