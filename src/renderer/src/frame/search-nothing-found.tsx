/*
 * Fills the result list when the search has no rows. The reason in `why` is checked first: loading
 * shows placeholder rows, and an error offers a retry. After that the scope decides between a
 * short note with a way back to all groups and the full empty state.
 */
import { Skeleton } from 'bolm-ui/skeleton';
import { translate } from '@/lib/texts/translate';
import { pendingGuideAgent } from '@/store/agents/agents';
import { openDmWithAgent } from '@/store/conversations/channels';
import { useStore } from '@/store/state';
import { AreaEmptyState } from '@/ui/area/area-states';
import type { SearchScope } from './search-groups';
import type { whyNothing } from './use-service-hits';

interface NothingProps {
  /**
   * Taken from the return type of `whyNothing`, so the reasons are defined in one place.
   */
  why: ReturnType<typeof whyNothing>;
  onRetry: () => void;
  query: string;
  scope: SearchScope;
  onAll: () => void;
  onClear: () => void;
  /**
   * Receives the action instead of running it, so the palette can close itself first.
   */
  onOpen: (run: () => void) => void;
}

/** Small enough for the search in the smallest window. */
const CAT_PX = 56;

/**
 * The widths also serve as React keys, so they must differ from each other.
 */
const LoadingRows = () => (
  <div aria-busy>
    <span className="bw-sr">{translate('ar.loading')}</span>
    {['70%', '55%', '62%', '40%'].map((width) => (
      <div key={width} className="pal-row">
        <Skeleton w={20} h={20} r={6} />
        <span className="pal-words">
          <Skeleton w={width} />
          <Skeleton w="30%" h={8} />
        </span>
      </div>
    ))}
  </div>
);

export function NothingFound({ why, onRetry, query, scope, onAll, onClear, onOpen }: NothingProps) {
  // Read before the early returns because a hook must run on every render.
  const guide = useStore((state) => pendingGuideAgent(state.agents));
  if (why === 'loading') return <LoadingRows />;
  if (why === 'error') {
    return (
      <AreaEmptyState
        mood="error"
        catSize={CAT_PX}
        title={translate('empty.search.error.title')}
        text={translate('empty.search.error.text')}
        primary={{ label: translate('ar.retry'), onClick: onRetry }}
      />
    );
  }
  // A single scope may be empty while others have matches, so this offers a switch to all groups
  // and keeps the query.
  if (scope !== 'all') {
    return (
      <p className="pal-nothing">
        {translate('ars.scopeEmpty')}{' '}
        <button type="button" onClick={onAll}>
          {translate('ars.all')}
        </button>
      </p>
    );
  }
  const clear = { label: translate('ars.clear'), onClick: onClear };
  // Without a guide agent this is falsy. Clearing the search then becomes the primary button and
  // there is no secondary one.
  const ask = guide && {
    label: translate('ars.askZavi'),
    onClick: () => onOpen(() => void openDmWithAgent(guide.id)),
  };
  return (
    <AreaEmptyState
      mood="waiting"
      catSize={CAT_PX}
      title={translate('empty.nohit')}
      text={`${translate('ars.nohit', { q: query })} ${translate('ars.msgLocal')}`}
      primary={ask ?? clear}
      secondary={ask && clear}
    />
  );
}
