/*
 * Shows a waiting mascot, a loading text and five small placeholder dots, in an element whose
 * status role lets screen readers announce it.
 */
import { Skeleton } from 'bolm-ui/skeleton';
import { translate } from '@/lib/texts/translate';
import { BrandCat } from '@/ui/area/area-states';

export const MemoryLoading = () => (
  <div className="mem-loading" role="status">
    <BrandCat size={40} state="waiting" />
    <span className="mem-shimmer">{translate('armem.loading')}</span>
    <div>
      {[0, 1, 2, 3, 4].map((dot) => (
        <Skeleton key={dot} w={8} h={8} />
      ))}
    </div>
  </div>
);
