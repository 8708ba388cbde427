/*
 * Subscribes to the states that the application process sends and draws the capsule from the
 * latest one. Clicks and keys only call the bridge, and the view changes when a new state comes
 * back. A state without agents starts the fade-out, during which the last full payload stays on
 * screen until a timer clears it. While a goo frame is set, the capsule is positioned by that
 * frame and the drop is drawn behind it.
 */
import type { CapsuleClosing, CapsulePayload, GooFrame } from '@shared/capsule/payload';
import type { OverlayBridge } from '@shared/ipc/kinds/capsule';
import { type CSSProperties, useEffect, useState } from 'react';
import { overlayText } from '../i18n-overlay';
import './capsule.css';
import { Expanded } from './expanded';
import { Goo } from './goo';
import { Minimized } from './minimized';
import { useDrag } from './use-drag';
import { type View, viewOf } from './view';

/** How long the capsule takes to fade out. The application process hides the window shortly after that. */
const LEAVE_MS = 300;

/**
 * An empty agent list is what marks a closing state, so a payload that gets past this check has at
 * least one agent.
 */
const isClosing = (state: CapsulePayload | CapsuleClosing): state is CapsuleClosing =>
  state.agents.length === 0;

export function CapsulePage({ bridge }: { bridge: OverlayBridge }) {
  const [state, setState] = useState<CapsulePayload | null>(null);
  const [leaving, setLeaving] = useState(false);
  const [goo, setGoo] = useState<GooFrame | null>(null);

  useEffect(() => {
    const endings = [
      bridge.onState((next) => {
        // If agents return during the fade, `leaving` becomes false and the effect below cancels
        // its timer, so the new payload isn't cleared.
        setLeaving(isClosing(next));
        if (!isClosing(next)) setState(next);
      }),
      bridge.onGoo(setGoo),
    ];
    // Comes after both subscriptions, so that a state sent in response finds its listener.
    bridge.ready();
    return () => {
      for (const end of endings) end();
    };
  }, [bridge]);

  // Unmounts the capsule once it has faded out, which stops the timers in it.
  useEffect(() => {
    if (!leaving) return;
    const timer = setTimeout(() => setState(null), LEAVE_MS);
    return () => clearTimeout(timer);
  }, [leaving]);

  useEffect(() => {
    // Escape is listened for only while the message is unfolded.
    if (!state?.messageExpanded) return;
    const fold = (event: KeyboardEvent) => event.key === 'Escape' && bridge.setMessage(false);
    window.addEventListener('keydown', fold);
    return () => window.removeEventListener('keydown', fold);
  }, [state?.messageExpanded, bridge]);

  // Applies before the first payload and after the fade-out. It has to stay below the hooks, which
  // must run on every render.
  if (!state) return null;
  return (
    <div className={goo ? 'ov-goo-stage' : 'ov-stage'}>
      {goo && <Goo frame={goo} />}
      <Capsule view={viewOf(state, bridge)} leaving={leaving} goo={goo} />
    </div>
  );
}

function Capsule({ view, leaving, goo }: { view: View; leaving: boolean; goo: GooFrame | null }) {
  const { state, bridge, lang } = view;
  const [hovered, setHovered] = useState(false);
  useEffect(() => bridge.onHoverReset(() => setHovered(false)), [bridge]);
  const { mode, notch, size, bleed, docked } = state;
  // With a height of 64, a bleed of 10 and a notch of 32, the section gets a height of 74 and a
  // top padding of 42. Minimized, the padding is just 10.
  const small = mode === 'minimized';
  // `useDrag` calls this for a click that hits no button, list or answer. With one agent there is
  // no list to unfold, so the app opens.
  const showMore = () => (state.agents.length > 1 ? bridge.setList(!state.listOpen) : bridge.openApp());
  const drag = useDrag(bridge, showMore);
  return (
    <section
      className={goo ? 'ov-capsule ov-goo-capsule' : 'ov-capsule'}
      style={{
        width: size.width,
        height: size.height + bleed,
        paddingTop: bleed + (small ? 0 : (notch?.height ?? 0)),
        ...(goo && ({ left: goo.capsule.x, top: goo.capsule.y } satisfies CSSProperties)),
      }}
      aria-label={nameOf(view)}
      lang={lang}
      data-mode={mode}
      data-docked={docked || undefined}
      data-notch={notch ? '' : undefined}
      data-leaving={leaving || undefined}
      data-hovered={hovered || undefined}
      // Not `onPointerEnter`: after a hover reset, the browser doesn't fire it, since it never saw the pointer leave.
      onMouseMove={() => setHovered(true)}
      onPointerLeave={() => setHovered(false)}
      {...drag}
    >
      {small ? <Minimized view={view} /> : <Expanded view={view} />}
    </section>
  );
}

/**
 * Voice rows don't count as working agents. One agent beside a voice row is therefore announced by
 * name, and a voice row alone gets the general voice name.
 */
function nameOf({ state: { agents, platform }, lang }: View): string {
  const device = platform === 'win32' ? 'Computer' : 'Mac';
  const working = agents.filter(({ voice }) => !voice);
  if (working.length > 1) return overlayText(lang, 'overlay.statusMany', { count: working.length, device });
  const name = working[0]?.name;
  return name
    ? overlayText(lang, 'overlay.status', { name, device })
    : overlayText(lang, 'overlay.voiceName');
}
