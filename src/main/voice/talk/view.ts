import { t } from '../../texts/t';
import { drawCat, isCatHovered } from './cat/window';
import { pushIsland } from './island-feed';
import { catVisible, type TalkAnswer, type TalkView, talk } from './state';

const AT_ISLAND_MS = 4000;
const errorMs = (hasAction: boolean): number => (hasAction ? 15_000 : 7000);

let fading: NodeJS.Timeout | undefined;

/** Updates the island and the cat after a change of `talk`. */
export function draw(): void {
  pushIsland();
  drawCat();
}

export function setView(view: TalkView): void {
  clearTimeout(fading);
  const unwanted = view.error && talk.errorsMuted && !catVisible();
  talk.view = unwanted ? { state: 'idle' } : view;
  if (talk.view.error) fadeError(talk.view);
  draw();
}

function fadeError(view: TalkView): void {
  const time = talk.settings.place === 'edge' ? errorMs(Boolean(view.error?.actions.length)) : AT_ISLAND_MS;
  fading = setTimeout(() => {
    if (talk.view !== view) return;
    if (isCatHovered()) fadeError(view);
    else setView({ state: 'idle' });
  }, time);
}

export function setAnswer(answer: TalkAnswer | null): void {
  talk.answer = answer;
  draw();
}

export const idle = (): void => setView({ state: 'idle' });

const LABELS = { mic: 'talk.allowMic', keys: 'talk.allowKeys' } as const;

export function showError(text: string, action?: keyof typeof LABELS): void {
  const actions = action ? [{ id: action, label: t(LABELS[action]) }] : [];
  setView({ state: 'error', error: { text, actions } });
}
