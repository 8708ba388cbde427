/*
 * Draws the island from a view and keeps the clickable areas in step with it. Each render computes
 * one target rectangle, which positions the shape and also tells `useHits` when to follow the
 * movement. The closed content and the panel lie in the same shape, and only one of them takes
 * input at a time. `usePanel` keeps a closing panel rendered for a moment, so its content does not
 * vanish before the shape has shrunk.
 */
import type { IslandBridge, IslandRect, IslandState } from '@shared/ipc/kinds/island';
import { cx } from 'bolm-ui/cx';
import { type CSSProperties, type ReactNode, useEffect, useRef, useState } from 'react';
import { islandHitRects, useHits } from './hits';
import './island.css';
import { dropRect, islandShapeRect, notchZones, PANEL_WIDTH, SPRING } from './shape';
import type { IslandView, Panel } from './view';

/**
 * How long a closed panel stays rendered. A shorter time would cut off its fade.
 */
const PANEL_LEAVES_MS = 140;

interface ShapeProps {
  bridge: IslandBridge;
  state: IslandState | null;
  view: IslandView | null;
  /** Whether the island is hidden, because an agent is about to use the mouse there. */
  dodging: boolean;
  /** Whether the parts over the menu bar are folded away, because the person needs the menus there. */
  folded: boolean;
  press(): void;
}

/** The island's black shape. It animates between its closed and its open form, and reports where it takes clicks. */
export function IslandShape({ bridge, state, view, dodging, folded, press }: ShapeProps) {
  const shape = useRef<HTMLDivElement>(null);
  const shown = usePanel(view, state?.kind ?? '');
  const onNotch = state?.device === 'notch';
  const open = view?.open ?? false;
  // Folding applies only to the closed island at a notch. An open panel stays whole.
  const fold = folded && onNotch && !open;
  const compact = view?.compact ?? {};
  // While folded, the content widths are left out, so the shape shrinks to the notch. With a stage
  // of 500, a notch of 186 and 44 of content on the right, the width goes from 230 to 186 and x
  // stays at 157.
  const rect =
    state && view ? islandShapeRect({ ...state, ...(fold ? {} : compact), panel: view.panel, open }) : null;

  // The order of the checks matters. A dodging island takes no clicks at all, whatever its form.
  // The closed notch uses computed zones with the full `compact` widths, so they stay the same
  // while the content is folded. Other forms are measured from the page, which includes their
  // buttons.
  const measure = (): IslandRect[] => {
    if (!state || !rect || !shape.current || dodging) return [];
    if (onNotch && !open) return notchZones(state.stage, state.notch, compact);
    const { x, y, w, h } = rect;
    return islandHitRects(shape.current, { x, y, w, h });
  };
  // The string changes with the rectangle or with dodging, and each change starts a new run of
  // measuring per frame. The call must stay above the early return, since hooks have to run in
  // every render.
  useHits(bridge, measure, JSON.stringify([rect, dodging]));
  if (!state || !view || !rect) return null;

  // Ends up as the width of the content below the notch, not as true, and is passed on as such.
  const dropped = onNotch && !open && compact.drop && compact.dropW;
  const motion = { '--isl-spring': SPRING } as CSSProperties;
  return (
    <div
      className={cx('isl', state.device, state.reduce && 'reduce', fold && 'folded', dodging && 'dodging')}
      style={motion}
    >
      {/* biome-ignore lint/a11y/useKeyWithClickEvents: this window never has the keyboard focus. */}
      <div
        ref={shape}
        className="isl-shape"
        role="status"
        aria-label={view.label}
        style={{
          left: rect.x,
          top: rect.y,
          width: rect.w,
          height: rect.h,
          borderRadius: radius(rect.r, onNotch),
        }}
        onClick={press}
      >
        <div className={cx('isl-compact', open && 'hidden')} inert={open}>
          {compact.lead && (
            <span className="isl-wing lead" style={{ width: compact.leadW }}>
              {compact.lead}
            </span>
          )}
          {compact.trail && (
            <span className="isl-wing trail" style={{ width: compact.trailW }}>
              {compact.trail}
            </span>
          )}
        </div>
        {shown && <PanelLayer key={shown.kind} panel={shown.panel} state={state} leaving={!open} />}
      </div>
      {dropped && (
        <Drop state={state} width={dropped}>
          {compact.drop}
        </Drop>
      )}
    </div>
  );
}

/**
 * At a notch the shape touches the top of the screen, so only the lower corners are round: a
 * radius of 10 gives `0 0 10px 10px`.
 */
const radius = (r: number, onNotch: boolean): string => (onNotch ? `0 0 ${r}px ${r}px` : `${r}px`);

/**
 * The lead and the trail are drawn only at a notch, in the strip beside it. On other devices the
 * panel consists of its body alone.
 */
function PanelLayer({ panel, state, leaving }: { panel: Panel; state: IslandState; leaving: boolean }) {
  const width = panel.w ?? PANEL_WIDTH;
  // The fallback has to match the default notch in `islandShapeRect`, or the strip and the shape
  // would disagree.
  const notch = state.device === 'notch' ? (state.notch ?? { width: 186, height: 32 }) : null;
  // Splits what the notch leaves free into two equal sides. A panel of 460 at a notch of 186 gets
  // (460 - 186) / 2 = 137 on each.
  const side = notch && {
    width: (width - notch.width) / 2,
    height: notch.height,
    lineHeight: `${notch.height}px`,
  };
  return (
    <div className={cx('isl-panel', leaving && 'leaving')} style={{ width }} inert={leaving}>
      {side && (
        <div className="isl-top">
          <span style={side}>{panel.lead}</span>
          <span className="trail" style={side}>
            {panel.trail}
          </span>
        </div>
      )}
      <div className="isl-body" style={{ height: panel.h }}>
        {panel.body}
      </div>
    </div>
  );
}

/**
 * Positioned in the page's coordinates, so it has to be a sibling of the shape and not its child.
 */
function Drop({ state, width, children }: { state: IslandState; width: number; children: ReactNode }) {
  const { x, y, w, h } = dropRect(state.stage, state.notch, width);
  return (
    <div className="isl-drop" style={{ left: x, top: y, width: w, height: h }}>
      {children}
    </div>
  );
}

/**
 * `kind` serves as the React key, so a panel of another kind is mounted anew instead of taking
 * over the old one's state.
 */
interface Shown {
  panel: Panel;
  kind: string;
}

/** Returns the panel to render. The last open one stays until it has faded out, whatever the island shows next. */
function usePanel(view: IslandView | null, kind: string): Shown | null {
  // A ref is enough, because the render that closes the panel is caused by the view and reads the
  // value then.
  const last = useRef<Shown | null>(null);
  const [gone, setGone] = useState(true);
  const open = view?.open ?? false;
  // Runs after every render, so the copy is the newest open panel and not the one from the moment
  // of opening.
  useEffect(() => {
    if (open && view) last.current = { panel: view.panel, kind };
  });
  // Closing starts the timer, and reopening in time clears it, so a panel that is open again is
  // not removed.
  useEffect(() => {
    if (open) return setGone(false);
    const timer = setTimeout(() => setGone(true), PANEL_LEAVES_MS);
    return () => clearTimeout(timer);
  }, [open]);
  // An open panel comes straight from the view, because the ref is updated only after the render.
  if (open && view) return { panel: view.panel, kind };
  return gone ? null : last.current;
}
