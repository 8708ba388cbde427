import { Button } from 'bolm-ui/button';
import { EmptyState } from 'bolm-ui/empty-state';
import { translate } from '@/lib/texts/translate';
import { pendingGuideAgent } from '@/store/agents/agents';
import { useStore } from '@/store/state';
import type { SearchScope } from './search-groups';
import { openAgentChat } from './search-results';
import type { whyNothing } from './use-service-hits';

interface NothingProps {
  why: ReturnType<typeof whyNothing>;
  onRetry: () => void;
  query: string;
  scope: SearchScope;
  onAll: () => void;
  onClear: () => void;
  onOpen: (run: () => void) => void;
}

export function NothingFound({ why, onRetry, query, scope, onAll, onClear, onOpen }: NothingProps) {
  const guide = useStore((state) => pendingGuideAgent(state.agents));
  if (why === 'loading') return <p className="pal-nothing">{translate('ar.loading')}</p>;
  if (why === 'error') {
    return (
      <EmptyState
        size="section"
        icon="wifiOff"
        title={translate('empty.search.error.title')}
        actions={
          <Button size="sm" icon="refresh" onClick={onRetry}>
            {translate('ar.retry')}
          </Button>
        }
      >
        {translate('empty.search.error.text')}
      </EmptyState>
    );
  }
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
  return (
    <EmptyState
      kind="filtered"
      size="section"
      title={translate('empty.nohit')}
      actions={
        <>
          {guide && (
            <Button size="sm" variant="primary" onClick={() => onOpen(() => openAgentChat(guide.id))}>
              {translate('ars.askZavi')}
            </Button>
          )}
          <Button size="sm" onClick={onClear}>
            {translate('ars.clear')}
          </Button>
        </>
      }
    >
      {translate('ars.nohit', { q: query })} {translate('ars.msgLocal')}
    </EmptyState>
  );
}
