import { Skeleton } from 'bolm-ui/skeleton';
import { translate } from '@/lib/texts/translate';

/** Stands where the rows of a settings page will be. */
export const RowsSkeleton = ({ rows = 3 }: { rows?: number }) => (
  <div className="d1s-sk" role="status" aria-label={translate('loading')}>
    {Array.from({ length: rows }, (_, row) => (
      <Skeleton key={row} h={52} r={12} />
    ))}
  </div>
);
