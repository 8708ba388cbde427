import { type CSSProperties, type ReactNode, useState } from 'react';
import { Icon } from '../icon';
import { isMissing, Picture } from '../picture';
import { useKitText } from '../texts';

interface ImageTile {
  id: string;
  src: string;
  alt: string;
  width?: number | null;
  height?: number | null;
}

interface ImageTilesProps {
  items: readonly ImageTile[];
  /** The maximum number of tiles. The last one also stands for the remaining pictures. */
  max?: number;
  openLabel: string;
  onOpen: (index: number) => void;
}

/** The maximum size of a single picture, which keeps its proportions. */
const ONE = { width: 400, height: 320 };

/** Reserves the space of a picture that is still loading, so that the text around it doesn't move. */
function roomForOne({ width, height }: ImageTile): CSSProperties {
  if (!width || !height) return { width: ONE.width };
  const fit = Math.min(1, ONE.width / width, ONE.height / height);
  return { width: Math.round(width * fit), aspectRatio: `${width} / ${height}` };
}

interface TileProps {
  item: ImageTile;
  index: number;
  alone: boolean;
  openLabel: string;
  onOpen: () => void;
  children: ReactNode;
}

/** Opens its picture when clicked. If that failed to load, a click retries, except on the tile for more pictures. */
function Tile({ item, index, alone, openLabel, onOpen, children }: TileProps) {
  const text = useKitText();
  // The URL that failed to load. A picture that was just sent gets a new URL.
  const [missed, setMissed] = useState<string | null>(null);
  const [tries, setTries] = useState(0);
  const missing = missed === item.src && !children;
  const retry = () => {
    setMissed(null);
    setTries(tries + 1);
  };
  return (
    <button
      type="button"
      className="bw-tile"
      style={alone ? roomForOne(item) : undefined}
      data-index={index}
      data-whole={(alone && !(item.width && item.height)) || undefined}
      aria-label={`${missing ? text('retry') : openLabel}: ${item.alt}`}
      onClick={missing ? retry : onOpen}
    >
      <Picture
        key={tries}
        src={item.src}
        alt=""
        loading="lazy"
        decoding="async"
        draggable={false}
        // After a disconnect, a picture that failed to load is retried without a click.
        onLoad={() => setMissed(null)}
        onError={(event) => setMissed(isMissing(event) ? item.src : null)}
        instead={
          !children && (
            <span className="bw-picture-missing">
              <Icon name="image" size={24} />
              {missing && text('retry')}
            </span>
          )
        }
      />
      {children}
    </button>
  );
}

export function ImageTiles({ items, max = 4, openLabel, onOpen }: ImageTilesProps) {
  const shown = items.slice(0, max);
  const hidden = items.length - shown.length;
  return (
    <div className="bw-tiles" data-count={shown.length}>
      {shown.map((item, i) => (
        <Tile
          key={item.id}
          item={item}
          index={i}
          alone={items.length === 1}
          openLabel={openLabel}
          onOpen={() => onOpen(i)}
        >
          {hidden > 0 && i === shown.length - 1 && <span className="bw-tile-more" data-text={`+${hidden}`} />}
        </Tile>
      ))}
    </div>
  );
}
