/*
 * Loads a provider's repositories and narrows them to a search text. An effect asks the service
 * and stores either a list or an error text; each render then filters the stored answer and cuts
 * it to the limit. The old answer stays until the next one arrives, so a new search first filters
 * the old list.
 */
import { useEffect, useState } from 'react';
import type { SshProvider, SshRepo } from '@/lib/api/ssh-keys';
import { getApi } from '@/store/state';
import { errorText } from '@/ui/errors';

const SEARCH_WAIT_MS = 300;
const MAX_SHOWN = 60;

interface Repos {
  repos: SshRepo[];
  error: string;
}

/** Returns the repositories that match the search; null until they load. GitHub sends all of them, GitLab searches. */
export function useSshRepos(provider: SshProvider, search: string, wanted: boolean): Repos | null {
  const [answer, setAnswer] = useState<Repos | null>(null);
  // For GitHub this stays empty, so typing doesn't run the effect again.
  const asked = provider === 'gitlab' ? search : '';
  useEffect(() => {
    if (!wanted) return;
    // Clearing the timer can't stop a request that has already been sent. This flag drops its late
    // answer.
    let current = true;
    const load = async () => {
      const next = await getApi()!
        .listSshRepos(provider, asked)
        .then((repos) => ({ repos, error: '' }))
        .catch((failure) => ({ repos: [], error: errorText(failure) }));
      if (current) setAnswer(next);
    };
    const timer = setTimeout(load, asked ? SEARCH_WAIT_MS : 0);
    return () => {
      current = false;
      clearTimeout(timer);
    };
  }, [provider, asked, wanted]);

  const text = search.trim().toLowerCase();
  return (
    answer && {
      ...answer,
      repos: answer.repos
        .filter(({ full_name }) => full_name.toLowerCase().includes(text))
        .slice(0, MAX_SHOWN),
    }
  );
}
