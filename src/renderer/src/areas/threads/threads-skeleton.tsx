/*
 * Draws placeholder rows while threads are loading and announces them as a busy status.
 */
import { Skeleton as SkeletonBlock } from 'bolm-ui/skeleton';
import { translate } from '@/lib/texts/translate';

/**
 * The widths come from the row index, so they differ between rows but stay the same on each
 * render. Index 3 gives 30 + 21 % 20 = 31% and 60 + 33 % 30 = 63%.
 */
export const ThreadsSkeleton = ({ rows = 6 }: { rows?: number }) => (
  <div role="status" aria-busy aria-label={translate('ar.loading')}>
    {Array.from({ length: rows }, (_, i) => (
      <div key={i} className="ar-row thr-row">
        <SkeletonBlock w={22} h={22} r={11} />
        <div className="ar-row-main thr-skeleton">
          <SkeletonBlock w={`${30 + ((7 * i) % 20)}%`} />
          <SkeletonBlock w={`${60 + ((11 * i) % 30)}%`} h={9} />
        </div>
        <SkeletonBlock w={32} h={9} />
      </div>
    ))}
  </div>
);
