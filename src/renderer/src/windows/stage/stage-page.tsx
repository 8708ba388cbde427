/*
 * Connects the bridge to a `Stage`, which holds the elements, and an `Arrangement`, which
 * positions them in the DOM. Bridge events change the stage, and the page renders again from its
 * snapshot. After each render, the layout effect arranges the elements and reports the layout, and
 * a later effect replies to the commands whose elements are now shown. Questions are not among
 * these, because the stage replies to them itself.
 */
import type { OnscreenBridge } from '@shared/ipc/kinds/stage';
import { useEffect, useLayoutEffect, useRef, useState, useSyncExternalStore } from 'react';
import { overlayLang } from '../i18n-overlay';
import { Arrangement, boxOf, isAt, layoutOf } from './arrange';
import { Element } from './element';
import { isAside, Stage, type StageItem } from './stage';
import './stage.css';

/** After this time, the page replies even if no animation frame has run. The agent is still waiting then. */
const NO_FRAMES_MS = 3000;
const NOTE = 'Not visible in your screenshots; clicks pass through it.';

export function StagePage({ bridge }: { bridge: OnscreenBridge }) {
  // The state initializer keeps one stage for the page's whole life. A new one on each render
  // would lose the elements.
  const [stage] = useState(() => new Stage(bridge));
  const [arrangement] = useState(() => new Arrangement());
  const state = useSyncExternalStore(stage.subscribe, stage.snapshot);
  const root = useRef<HTMLDivElement>(null);
  const { items, around, now } = state;

  useEffect(() => {
    // Matches items to DOM children by index, so the root must contain exactly one child per item,
    // in the same order.
    const boxes = () =>
      stage.state.items.map(({ key }, at) => ({ key, box: boxOf(root.current?.children[at]) }));
    const endings = [
      bridge.onCommand((command) => stage.command(command)),
      bridge.onAround(stage.surround),
      bridge.onClear(stage.clear),
      bridge.onHideAll(stage.hideAll),
      bridge.onDodge((point) =>
        stage.dodge(boxes().flatMap(({ key, box }) => (isAt(box, point) ? [key] : []))),
      ),
    ];
    // Comes after the subscriptions, so that a handler exists for whatever the bridge sends in
    // response.
    bridge.ready();
    return () => {
      for (const end of endings) end();
    };
  }, [bridge, stage]);

  const report = () => root.current && bridge.layout(layoutOf(root.current, stage.state));

  useLayoutEffect(() => {
    if (root.current) arrangement.arrange(root.current, state);
    report();
  });

  // Replies two frames later, when the elements are visible in the reported places. A render can restart this wait.
  useEffect(() => {
    const reply = (shown: StageItem) => {
      const { id, expiresAt } = shown.el;
      // Looks the element up again, because its index can change during the wait. If it has gone,
      // the index is -1 and no child is found.
      const at = stage.state.items.findIndex(({ key }) => key === shown.key);
      const placed = boxOf(root.current?.children[at]) ?? undefined;
      const left = expiresAt && Math.max(0, Math.round((expiresAt - Date.now()) / 1000));
      bridge.reply({ seq: shown.seq, result: { ok: true, id, placed, expires_in: left, note: NOTE } });
    };
    // `takeShown` empties the list, so whichever of the frames and the timer comes first sends the
    // replies, and the other finds nothing.
    const replyAll = () => stage.takeShown().forEach(reply);
    const frame = requestAnimationFrame(() => requestAnimationFrame(replyAll));
    // No animation frames run while the display sleeps.
    setTimeout(replyAll, NO_FRAMES_MS);
    // Only the frame is cancelled. The timer stays, so frequent renders can't postpone a reply
    // indefinitely.
    return () => cancelAnimationFrame(frame);
  });

  const lang = overlayLang(around.locale);
  return (
    <div ref={root} className="os-stage" lang={lang}>
      {items.map((item) => (
        <div
          key={item.key}
          className="os-el"
          data-el={item.key}
          data-aside={isAside(state, item) || undefined}
        >
          <Element
            item={item}
            around={around}
            lang={lang}
            now={now}
            aside={isAside(state, item)}
            answer={(id) => stage.answer(item, id)}
            dismiss={() => stage.dismiss(item)}
            drag={{
              start: () => bridge.drag(true),
              move: (bubble, to) => arrangement.drag(item, bubble, to, around),
              // Reports the bubble's new place first. After the drag, only the reported areas take clicks.
              end() {
                report();
                bridge.drag(false);
              },
            }}
          />
        </div>
      ))}
    </div>
  );
}
