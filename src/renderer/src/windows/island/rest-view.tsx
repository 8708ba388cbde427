/*
 * Builds the view for an island with no agents at work. Whether it is open comes from the context,
 * so pointer and clicks decide. The talk key's mode shapes both the trail and the hint, and when
 * it is off the trail is left out.
 */
import type { IslandState } from '@shared/ipc/kinds/island';
import { idleCompact } from './compact';
import { IslandButton, IslandCat, IslandKey } from './pieces';
import { type IslandView, keyCap, type ViewContext } from './view';

export function restView(state: IslandState, context: ViewContext): IslandView {
  const { t, act, open } = context;
  // Without a target, the line says that the recipient is chosen automatically.
  const { target, mode } = state.settings;
  return {
    label: t('island.label'),
    open,
    compact: idleCompact(state),
    panel: {
      h: 112,
      lead: t('island.bolm'),
      trail: mode !== 'off' && (
        <>
          <IslandKey>{keyCap(state)}</IslandKey>
          {t(mode === 'toggle' ? 'island.press' : 'island.hold')}
        </>
      ),
      body: (
        <>
          <div className="isl-main">
            <IslandCat size={34} calm={state.reduce} />
            <div className="isl-lines">
              <b>{hint(state, context)}</b>
              <span>{target ? t('island.to', target) : t('island.toAuto')}</span>
            </div>
          </div>
          <div className="isl-foot ruled">
            <span>{t('island.nobody')}</span>
            <IslandButton onPress={() => act({ type: 'open-bolm' })}>{t('island.openBolm')}</IslandButton>
          </div>
        </>
      ),
    },
  };
}

/**
 * `off` is handled first, since that text names no key. Toggling has its own label, while holding
 * uses the long key name and falls back to the short one if that is empty.
 */
function hint({ settings }: IslandState, { t }: ViewContext): string {
  const { mode, toggleLabel, keyLabel, keyShort } = settings;
  if (mode === 'off') return t('island.hintOff');
  return mode === 'toggle'
    ? t('island.hintToggle', { key: toggleLabel })
    : t('island.hint', { key: keyLabel || keyShort });
}
