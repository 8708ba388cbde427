const EVENT = 'bolm:open-agent-editor';

export interface AgentEditorRequest {
  agentId: string;
  page?: string;
  versionId?: string;
}

/** Opens an agent's editor through an event, so that cards don't depend on the view that shows the editor. */
export const openAgentEditor = (detail: AgentEditorRequest): void => {
  window.dispatchEvent(new CustomEvent(EVENT, { detail }));
};

export function onOpenAgentEditor(handler: (request: AgentEditorRequest) => void): () => void {
  const listener = (event: Event) => handler((event as CustomEvent<AgentEditorRequest>).detail);
  window.addEventListener(EVENT, listener);
  return () => window.removeEventListener(EVENT, listener);
}
