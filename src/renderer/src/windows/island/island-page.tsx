/*
 * Joins the bridge to the island's shape. Inputs come in through the hooks, become a view for the
 * current kind of state, and are drawn by `IslandShape`. Clicks go the other way: they either
 * toggle local state or leave as actions on the bridge.
 */
import type { IslandBridge } from '@shared/ipc/kinds/island';
import { useEffect, useState } from 'react';
import { useTalkPlayer } from '@/lib/audio/use-talk-player';
import { useTalkRecorder } from '@/lib/audio/use-talk-recorder';
import { overlayLang } from '../i18n-overlay';
import { buildIslandView } from './build-view';
import { IslandShape } from './island-shape';
import { useSteadyRows } from './steady-rows';
import { islandText } from './texts';
import { useIslandClock } from './use-clock';
import { useInputs } from './use-inputs';

export function IslandPage({ bridge }: { bridge: IslandBridge }) {
  // These effects must run before `useInputs` reports the page as ready: a recording can begin right after that.
  useTalkRecorder(bridge);
  useTalkPlayer(bridge);
  const { state: received, hoverOpen, dodging, folded, levels } = useInputs(bridge);
  const state = useSteadyRows(received, hoverOpen);
  const [clickOpen, setClickOpen] = useState(false);
  const kind = state?.kind ?? 'none';
  const opensByHand = kind === 'rest' || kind === 'agents';
  // Forgets the click when another kind takes over. Otherwise the panel would spring open again as
  // soon as the island returned to rest.
  useEffect(() => {
    if (!opensByHand) setClickOpen(false);
  }, [opensByHand]);
  // Hovering counts only if the state allows it, while a click opens the panel either way.
  const open = (state?.hoverOpens === true && hoverOpen) || clickOpen;
  const now = useIslandClock(state, open || kind === 'approval' || state?.control?.mode === 'expanded');

  // Without a state, or with kind `none`, the view is null too and the shape draws nothing.
  const shown = state && kind !== 'none' ? state : null;
  const lang = overlayLang(state?.locale);
  const view =
    shown &&
    buildIslandView(shown, {
      lang,
      now,
      levels,
      open,
      aside: dodging,
      t: (key, values) => islandText(lang, key, values),
      act: bridge.action,
    });
  // For a control the mode is not changed here but requested, so the panel follows the next state.
  // An approval matches no branch, so a click beside its buttons does nothing.
  const press = () => {
    if (opensByHand) setClickOpen(!clickOpen);
    else if (kind === 'control' && shown?.control)
      bridge.action({
        type: 'mode',
        mode: shown.control.mode === 'expanded' ? 'minimized' : 'expanded',
      });
    else if (kind === 'note' && shown?.note) bridge.action({ type: 'note-open', id: shown.note.id });
  };
  return (
    <IslandShape bridge={bridge} state={shown} view={view} dodging={dodging} folded={folded} press={press} />
  );
}
