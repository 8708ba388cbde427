import type { CSSProperties } from 'react';
import { Icon } from '../icon';
import { Picture } from '../picture';

interface ImageTile {
  id: string;
  src: string;
  alt: string;
  width?: number | null;
  height?: number | null;
}

interface ImageTilesProps {
  items: readonly ImageTile[];
  /** The last tile stands for all pictures beyond. */
  max?: number;
  openLabel: string;
  onOpen: (index: number) => void;
}

/** A single picture keeps its shape, within these. */
const ONE = { width: 400, height: 320 };

/** Room is kept before the picture has come, so that nothing moves under the reader. */
function roomForOne({ width, height }: ImageTile): CSSProperties {
  if (!width || !height) return { width: ONE.width };
  const fit = Math.min(1, ONE.width / width, ONE.height / height);
  return { width: Math.round(width * fit), aspectRatio: `${width} / ${height}` };
}

export function ImageTiles({ items, max = 4, openLabel, onOpen }: ImageTilesProps) {
  const shown = items.slice(0, max);
  const hidden = items.length - shown.length;
  return (
    <div className="bw-tiles" data-count={shown.length}>
      {shown.map((item, i) => (
        <button
          key={item.id}
          type="button"
          className="bw-tile"
          style={items.length === 1 ? roomForOne(item) : undefined}
          data-index={i}
          data-whole={(items.length === 1 && !(item.width && item.height)) || undefined}
          aria-label={`${openLabel}: ${item.alt}`}
          onClick={() => onOpen(i)}
        >
          <Picture
            src={item.src}
            alt=""
            loading="lazy"
            decoding="async"
            draggable={false}
            instead={<Icon name="image" size={24} />}
          />
          {hidden > 0 && i === shown.length - 1 && <span className="bw-tile-more" data-text={`+${hidden}`} />}
        </button>
      ))}
    </div>
  );
}
