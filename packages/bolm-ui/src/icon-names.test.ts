/*
 * Guards the icon table against losing a name that is in use.
 */
import { expect, it } from 'vitest';
import { ICON_NAMES } from './icon-names';

// An unknown name draws an empty frame, which nobody would notice: these are the names in use.
const USED = `
  alert arrowDown arrowRight arrowUp at bank bell bellOff board bolt book box building calendar cart chart check
  checklist chevronDown chevronLeft chevronRight clock code copy dice download edit expand external eye eyeOff
  file fileText folder funnel globe handoff hash history image info key link list lock logout mail memory merge
  minimize monitor more network paperclip pause phone play plug plus pointer power pulse receipt refresh reply
  search send settings share shield smile sparkle stop store sun swap table tag terminal thread ticket translate
  trash undo update user userMinus userPlus users wave waveform webhook wifiOff x
`;

// Compares the hand-kept list with the table, so a newly used name is covered only once it's added
// above. A failure prints the unknown names.
it('draws every icon the pages ask for', () => {
  const known = new Set<string>(ICON_NAMES);
  // The list starts and ends with a line break, which makes `split` return empty strings at both
  // ends, so these are skipped.
  expect(USED.split(/\s+/).filter((name) => name && !known.has(name))).toEqual([]);
});
