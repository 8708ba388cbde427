/** Loads once; after a failure, another try asks anew. */
function once<T>(load: () => Promise<T>): () => Promise<T> {
  let loading: Promise<T> | undefined;
  return () => {
    loading ??= load().catch((failure) => {
      loading = undefined;
      throw failure;
    });
    return loading;
  };
}

export const loadSessionWork = once(() => import('./session-work'));

/** Most of the page's code. */
export const loadWorkspaceLayout = once(async () => {
  const { importLayout } = await loadSessionWork();
  return (await importLayout()).WorkspaceLayout;
});
