/**
 * Asks for what the page can do nothing without, before the page's own code has loaded. The answer counts once, and
 * not at all when `drop` has said meanwhile that it is outdated; whoever asks later gets a new one.
 */
export function earlyAnswer<Answer>(ask: () => Promise<Answer>, wanted = true) {
  // A page that isn't known yet may be refused; its own question decides.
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
