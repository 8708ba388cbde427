/*
 * Draws placeholders in the layout of the board, for its filters and its columns, to stand in
 * while the cards load.
 */
import { Skeleton } from 'bolm-ui/skeleton';
import { translate } from '@/lib/texts/translate';

const Tile = () => (
  <div className="bd-tile bd-tile--empty">
    <Skeleton w="40%" h={8} />
    <Skeleton w="85%" h={10} />
    <Skeleton w="60%" h={8} />
  </div>
);

/** Placeholders for the filters, so that the columns don't move when the filters appear. */
export const FiltersSkeleton = () =>
  [76, 74, 56].map((width) => <Skeleton key={width} w={width} h={28} r={14} />);

/**
 * A wide board gets three columns with 3, 2 and 2 tiles, a narrow one two columns with 3 and 2.
 * The status role and the label tell screen readers about the loading, since the grey shapes have
 * no text.
 */
export const BoardSkeleton = ({ wide }: { wide: boolean }) => (
  <div className="bd-columns" role="status" aria-busy aria-label={translate('ar.loading')}>
    {(wide ? [3, 2, 2] : [3, 2]).map((tiles, i) => (
      <div key={i} className="bd-section">
        <div className="bd-head-empty">
          <Skeleton w={90} />
        </div>
        <div className="bd-section-body">
          {Array.from({ length: tiles }, (_, n) => (
            <Tile key={n} />
          ))}
        </div>
      </div>
    ))}
  </div>
);
