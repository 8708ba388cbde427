import { LATIN, PATH_STROKE, WORD } from '@shared/without-marks';
import type { Construct, Extension } from 'micromark-util-types';

/** Marks in Markdown that people also type as mere signs. `quick-parse.ts` leaves them to the parser. */
const TYPED = new RegExp(
  [
    // "80*40*30 cm", "Kolleg*innen und Kund*innen"
    String.raw`(?<=${WORD})\*(?=${WORD})`,
    // "Wie geht`s?"
    `(?<=[${LATIN}])\`(?!\`)`,
    PATH_STROKE,
  ].join('|'),
  'uy',
);

const typed: Construct = {
  // Within a run of backticks no code begins either.
  previous: (code) => code !== 96,
  tokenize(effects, ok, nok) {
    const here = this.now();
    const line = {
      start: { ...here, _bufferIndex: 0 },
      end: { ...here, _bufferIndex: Number.MAX_SAFE_INTEGER },
    };
    TYPED.lastIndex = here._bufferIndex;
    const signs = TYPED.exec(this.sliceSerialize(line))?.[0].length;
    if (!signs) return nok;
    let taken = 0;
    return function take(code) {
      if (taken === 0) effects.enter('data');
      if (taken === signs) {
        effects.exit('data');
        return ok(code);
      }
      taken += 1;
      effects.consume(code);
      return take;
    };
  },
};

export const typedSigns: Extension = { text: { 42: typed, 92: typed, 96: typed } };
