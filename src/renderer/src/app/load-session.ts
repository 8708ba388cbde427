/** Returns a function that loads something only once. After a failure, the next call tries again. */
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

/** Loads the workspace, which is most of the page's code. */
export const loadWorkspaceLayout = once(async () => {
  const { importLayout } = await loadSessionWork();
  return (await importLayout()).WorkspaceLayout;
});
