/*
 * Draws one choice of island place as a toggle button. The sketch is hidden from screen readers,
 * and its look depends on the data attributes for the system and the place.
 */
import type { TextKey } from '@/lib/texts/translate';
import { translate } from '@/lib/texts/translate';
import type { IslandPlace } from './talk-form';

interface IslandPlaceOptionProps {
  place: IslandPlace;
  isWindows: boolean;
  isChosen: boolean;
  onPick: () => void;
}

/**
 * Only `top` has a separate text for each system. For other places the key is built from the name,
 * so `edge` gives `island.set.edgeSub`, and a new place needs such a text.
 */
function subKey(place: IslandPlace, isWindows: boolean): TextKey {
  if (place === 'top') return isWindows ? 'island.set.topSubWin' : 'island.set.topSubMac';
  return `island.set.${place}Sub`;
}

/** The button that chooses one place for the island, with a sketch of the screen. */
export const IslandPlaceOption = ({ place, isWindows, isChosen, onPick }: IslandPlaceOptionProps) => (
  <button type="button" className="island-place" aria-pressed={isChosen} onClick={onPick}>
    <span className="island-sketch" data-system={isWindows ? 'win' : 'mac'} data-place={place} aria-hidden>
      <i className="island-sketch-bar" />
      {place === 'notch' && <i className="island-sketch-notch" />}
      {place !== 'off' && <i className="island-sketch-island" />}
    </span>
    <b>{translate(`island.set.${place}`)}</b>
    <small>{translate(subKey(place, isWindows))}</small>
  </button>
);
