/*
 * Turns the shared `talk` state into the message for the cat's page. `drawCat` sends it on each
 * redraw once the page is ready, so it holds finished, translated texts and the page needs no
 * further lookup.
 */
import type { TalkAgent } from '@shared/bolm-bridge';
import type { CatLook, CatState } from '@shared/ipc/kinds/cat';
import { lang, t } from '../../../texts/t';
import { TALK_AUTO } from '../clean-settings';
import { keyShort, toggleLabel } from '../labels';
import { fixedTarget, talkAgents } from '../recipients';
import { shownView, talk } from '../state';

const lookOf = ({ id, name, icon, avatar_color, guide }: TalkAgent): CatLook => ({
  id,
  name,
  icon,
  avatar_color,
  guide,
});

export function catState(at: { picking: boolean; hovered: boolean }): CatState {
  const { settings, agents } = talk;
  const view = shownView();
  const fixed = fixedTarget(settings.target, agents);
  // The agent of the current turn goes before the one fixed in the settings; an empty name counts
  // as none.
  const name = view.to || fixed?.name;
  const { state } = view;
  // The view is spread first, so that `to` below replaces its bare name with a whole phrase.
  return {
    ...view,
    edge: settings.edge,
    locale: lang(),
    label: fixed ? t('cat.labelTo', { name: fixed.name }) : t('cat.label'),
    hint:
      talk.mode === 'toggle'
        ? t('talk.hintToggle', { key: toggleLabel('short') })
        : t('talk.hint', { key: keyShort() }),
    to: name ? t(state === 'talking' ? 'cat.from' : 'talk.to', { name }) : t('cat.toAuto'),
    ...(state !== 'idle' && state !== 'error' && { status: t(`cat.status.${state}`) }),
    target: fixed && lookOf(fixed),
    picker: at.picking ? { title: t('cat.pick.title'), items: choices(fixed) } : null,
    hovered: at.hovered,
  };
}

/**
 * The automatic choice is the extra row that `catHeight` adds. `selected` compares objects, so
 * `fixed` must come from the same `talk.agents`.
 */
const choices = (fixed: TalkAgent | null) => [
  {
    id: TALK_AUTO,
    label: t('cat.pick.auto'),
    sub: t('cat.pick.autoSub'),
    selected: !fixed,
    look: null,
  },
  ...talkAgents(talk.agents).map((agent) => ({
    id: agent.id,
    label: agent.name,
    sub: agent.guide ? null : agent.job,
    selected: agent === fixed,
    look: lookOf(agent),
  })),
];
