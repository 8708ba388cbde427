/**
 * Requests data that the page needs to start, before the page's own code has loaded. The first `get` returns this
 * response, unless `drop` was called because it is outdated. Every later `get` sends a new request.
 */
export function earlyAnswer<Answer>(ask: () => Promise<Answer>, wanted = true) {
  // The application process may refuse a page that it doesn't know yet. In that case, `get` repeats the request.
  let early: Promise<Answer | null> | null = wanted ? ask().catch(() => null) : null;
  return {
    async get(): Promise<Answer> {
      const taken = early;
      early = null;
      return (await taken) ?? ask();
    },
    drop(): void {
      early = null;
    },
  };
}
