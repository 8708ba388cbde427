/*
 * Draws a module's icon in a small labelled tile. The component takes the icon passed in or the
 * one in the store, and tries the possible pictures in a fixed order: the `os` glyph, an image or
 * emoji, the `mail` glyph, the caller's fallback, an MCP letter and last a category icon. The
 * first match wins, so the order of the returns decides what the person sees.
 */
import { cx } from 'bolm-ui/cx';
import { Icon } from 'bolm-ui/icon';
import { moduleCategoryIcon } from 'bolm-ui/icon-names';
import type { CSSProperties, ReactNode } from 'react';
import { translate } from '@/lib/texts/translate';
import { useStore } from '@/store/state';
import { iconSource, isEmojiIcon } from './icon-source';
import './module-icon.css';

interface ModuleIconProps {
  name: string | null | undefined;
  /** Shown instead of the stored icon. */
  icon?: string | null;
  size?: number;
  /** The side length of the tile around the icon. */
  box?: number;
  /** Shown if the module has no icon. With `null`, nothing is shown. */
  fallback?: ReactNode;
  /** An MCP server without an icon shows its first letter. */
  mcpLetter?: boolean;
}

interface TileProps {
  label: string;
  /**
   * The outer side length in pixels, including the padding around the icon.
   */
  side: number;
  className: string;
  logo?: string;
  big?: boolean;
  style?: CSSProperties;
  children: ReactNode;
}

const Tile = ({ label, side, className, logo, big, style, children }: TileProps) => (
  <span
    className={className}
    style={{ width: side, height: side, ...style }}
    role="img"
    title={label}
    aria-label={label}
    data-logo={logo}
    data-big={big || undefined}
  >
    {children}
  </span>
);

export function ModuleIcon(props: ModuleIconProps) {
  const { name, icon, size = 14, box, fallback, mcpLetter = true } = props;
  // The selectors pick single entries by name, so changes to other modules don't render this icon
  // again.
  const look = useStore((state) => (name ? state.moduleIcons[name] : undefined));
  const label = useStore((state) => (name && state.moduleNames[name]) || name || '');
  // Only null and undefined fall through to the stored icon. An empty string hides it.
  const text = icon ?? look?.icon;
  const image = iconSource(text);
  const emoji = !image && isEmojiIcon(text) ? text?.trim() : null;
  // Without `box`, the tile adds a margin to the icon: size 14 gives 18, and size 18 gives 24,
  // which already counts as big.
  const side = box ?? size + (size >= 18 ? 6 : 4);
  const big = side >= 24;
  const glyph = Math.round(size * 0.95);

  // Only an icon passed as a prop replaces this glyph. One stored for `os` is ignored.
  if (name === 'os' && !icon)
    return (
      <Tile className="mod-ico mod-ico--os" label={translate('os.module')} side={side}>
        <Icon name="monitor" size={glyph} />
      </Tile>
    );
  if (image || emoji)
    return (
      <Tile
        className="mod-ico"
        label={label}
        side={side}
        logo={name ?? undefined}
        big={big}
        style={{ padding: (side - size) / 2 }}
      >
        {image ? (
          <img src={image} width={size} height={size} alt="" draggable={false} />
        ) : (
          <span style={{ fontSize: size * 0.9, lineHeight: 1 }}>{emoji}</span>
        )}
      </Tile>
    );
  // Comes after the image check, so a stored icon for `mail` takes precedence over the glyph.
  if (name === 'mail')
    return (
      <Tile className="mod-ico mod-ico--mail" label="Mail" side={side} big={big}>
        <Icon name="mail" size={glyph} />
      </Tile>
    );
  // Compares with undefined only, because null is a valid fallback that renders nothing.
  if (fallback !== undefined) return fallback;
  if (name?.startsWith('mcp:') && mcpLetter)
    return (
      <Tile className="mcp-letter" label={label} side={side} style={{ fontSize: Math.round(side / 2) }}>
        {([...label.trim()][0] ?? 'M').toUpperCase()}
      </Tile>
    );
  // Has the plain icon size without a tile margin, unlike the cases above.
  return (
    <span className={cx('mod-ico', 'mod-ico--none')} style={{ width: size, height: size }} title={label}>
      <Icon name={moduleCategoryIcon(look?.category) ?? 'plug'} size={Math.round(size * 0.85)} />
    </span>
  );
}
