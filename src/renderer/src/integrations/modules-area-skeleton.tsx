/*
 * Draws a placeholder with one heading and seven rows while the modules load.
 */
import { Skeleton } from 'bolm-ui/skeleton';
import { translate } from '@/lib/texts/translate';

/**
 * The widths are computed from the row index, so they look irregular but stay the same on each
 * rendering: index 3 gives 27% and 54%.
 */
export const ModulesAreaSkeleton = () => (
  <div className="arm-skeleton" role="status" aria-busy aria-label={translate('ar.loading')}>
    <div className="ar-sec">
      <Skeleton w={90} h={9} />
    </div>
    {Array.from({ length: 7 }, (_, i) => (
      <div key={i} className="arm-skeleton-row">
        <Skeleton w={22} h={22} r={6} />
        <span>
          <Skeleton w={`${20 + ((9 * i) % 20)}%`} />
          <Skeleton w={`${40 + ((13 * i) % 25)}%`} h={8} />
        </span>
        <Skeleton w={80} h={8} />
      </div>
    ))}
  </div>
);
