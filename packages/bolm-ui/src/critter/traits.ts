import { hashText } from '../hash-text';
import type { CritterKind } from './look';

/** The features in which mascots of the same kind differ. They depend only on the seed. */
export interface Traits {
  /** Half the width of the body. */
  girth: number;
  earTilt: number;
  /** Whether one ear hangs down. */
  flop: boolean;
  marking: 'none' | 'blaze' | 'patch' | 'stripes' | 'mask';
  mouth: 'cat' | 'smile' | 'fang';
  eyes: number;
  apart: number;
  socks: boolean;
  /** The side of the tail, the hanging ear and the eye patch: 1 is right. */
  side: 1 | -1;
}

const MARKINGS: Record<CritterKind, Traits['marking'][]> = {
  cat: ['none', 'blaze', 'patch', 'stripes', 'stripes', 'mask'],
  bunny: ['none', 'blaze', 'patch', 'mask', 'none'],
  devil: ['none', 'none', 'mask', 'patch'],
};

export function traitsOf(seed: string, kind: CritterKind): Traits {
  const pick = (trait: string, count: number) => hashText(`${seed}#${trait}`) % count;
  const markings = MARKINGS[kind];
  return {
    girth: 32 + pick('girth', 5),
    earTilt: pick('tilt', 9) - 4,
    flop: pick('flop', 4) === 0,
    marking: markings[pick('marking', markings.length)] ?? 'none',
    mouth: kind === 'devil' ? 'fang' : pick('mouth', 3) === 0 ? 'smile' : 'cat',
    eyes: 0.94 + pick('eyes', 4) * 0.05,
    apart: 14 + pick('apart', 4),
    socks: pick('socks', 2) === 0,
    side: pick('side', 2) === 0 ? 1 : -1,
  };
}
