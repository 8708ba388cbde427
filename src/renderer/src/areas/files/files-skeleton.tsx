/*
 * Draws placeholders in the layout of the chosen view, either tiles or rows below a section head,
 * and exposes them as one loading status.
 */
import { Skeleton } from 'bolm-ui/skeleton';
import { translate } from '@/lib/texts/translate';
import type { FilesView } from './files-view';

/**
 * One row per entry. The widths also serve as React keys, so a repeated value would give two rows
 * the same key.
 */
const WIDTHS = ['34%', '48%', '27%', '41%', '38%', '52%', '30%'];

export const FilesSkeleton = ({ view }: { view: FilesView }) => (
  <div role="status" aria-busy aria-label={translate('ar.loading')}>
    {view === 'grid' ? (
      <div className="file-grid">
        {Array.from({ length: 8 }, (_, i) => (
          <div key={i} className="file-tile">
            <Skeleton className="file-thumb" h="auto" r={8} />
            <Skeleton w="70%" />
          </div>
        ))}
      </div>
    ) : (
      <>
        <div className="ar-sec">
          <Skeleton w={64} />
        </div>
        {WIDTHS.map((width) => (
          <div key={width} className="ar-row">
            <Skeleton w={32} h={32} r={8} />
            <div className="ar-row-main file-skeleton">
              <Skeleton w={width} />
              <Skeleton w="24%" h={8} />
            </div>
          </div>
        ))}
      </>
    )}
  </div>
);
