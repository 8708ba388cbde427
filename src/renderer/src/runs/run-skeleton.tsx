/*
 * Draws grey placeholder rows, announced as one busy status, until there are steps to show.
 */
import { Skeleton } from 'bolm-ui/skeleton';
import { translate } from '@/lib/texts/translate';

/**
 * Gives widths from 50% to 89% that stay the same at each render: rows 0 to 3 get 50%, 67%, 84%
 * and 61%.
 */
const lastLine = (row: number) => `${50 + ((17 * row) % 40)}%`;

export function RunSkeleton({ rows = 4 }: { rows?: number }) {
  return (
    <div className="run-skeleton" role="status" aria-busy="true" aria-label={translate('run.loading')}>
      {Array.from({ length: rows }, (_, row) => (
        <div key={row}>
          <Skeleton w={16} h={16} r={4} />
          <span>
            {row % 2 === 0 ? <Skeleton /> : null}
            <Skeleton w={lastLine(row)} />
          </span>
        </div>
      ))}
    </div>
  );
}
