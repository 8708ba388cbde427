/*
 * Builds the SVG markup of a mascot as a string, without touching the DOM. `drawCritter` derives
 * traits from the seed and the kind, and a coat from the colour, then hands both to the helpers
 * for the parts and joins their results from back to front. Open and shut eyes, mouths and signs
 * such as the laptop are in the markup side by side under class names, so a change of pose needs
 * no new drawing. The helpers' `url(#f)` works only together with the gradient that `drawCritter`
 * defines.
 */
import { type Coat, coatOf } from './coat';
import type { CritterKind } from './look';
import { type Traits, traitsOf } from './traits';

/*
 * The mascot is one rounded figure in a field of 100 by 100 units. Its body is also its head, so the face stays large
 * in a 20 px avatar. Each moving part is a group, which the style sheet rotates around a fixed point.
 */

const FLOOR = 93;
/**
 * The eyes and the patch around one of them share this height. Brows, nose, cheeks and mouth have
 * fixed heights, so they have to be moved by hand when it changes.
 */
const EYE_LINE = 56;

/**
 * The outline runs from the top centre down the right side to the floor and back up the left side
 * with mirrored offsets. `w` is half of the greatest width, reached at height 62: with a `w` of
 * 30, the body spans from 20 to 80.
 */
function body(kind: CritterKind, w: number): string {
  const top = kind === 'bunny' ? 33 : 25;
  return `M50 ${top}C${50 + w * 0.66} ${top} ${50 + w} ${top + 17} ${50 + w} 62C${50 + w} 82 ${50 + w * 0.74} ${FLOOR} 50 ${FLOOR}C${50 - w * 0.74} ${FLOOR} ${50 - w} 82 ${50 - w} 62C${50 - w} ${top + 17} ${50 - w * 0.66} ${top} 50 ${top}Z`;
}

/** Returns the left ear. The right ear is its mirror image. */
function ear(kind: CritterKind, coat: Coat, hanging: boolean): string {
  if (kind === 'bunny') {
    return hanging
      ? `<path d="M43 37C34 26 21 26 13 35C5 45 3 60 8 65C14 69 20 58 23 47Z" fill="${coat.shade}"/><path d="M14 43C9 50 8 56 9.500 60" stroke="${coat.ear}" stroke-width="3.500" fill="none" stroke-linecap="round"/>`
      : `<path d="M44 42C45 30 45 4 36 3C26 2 24 26 31 44Z" fill="url(#f)"/><path d="M38 34C39 24 38 11 35.500 10.500C31.500 10.500 31.500 24 34 35Z" fill="${coat.ear}"/>`;
  }
  // A devil has a single ear shape, so `hanging` has no effect here.
  if (kind === 'devil') {
    return `<path d="M20 50C12 46 8 38 7 31C14 32 23 35 28 41Z" fill="${coat.base}"/><path d="M26 40C19 30 20 16 29 7C30 17 36 23 45 28Z" fill="${coat.light}" stroke="${coat.shade}" stroke-opacity=".45" stroke-width="1.400" stroke-linejoin="round"/><path d="M28 29C33 30 36 28 38 24" stroke="${coat.shade}" stroke-opacity=".35" stroke-width="2" fill="none" stroke-linecap="round"/>`;
  }
  // Only a cat gets here, because the other kinds have returned. A kind added later would get
  // these ears too.
  return hanging
    ? `<path d="M24 52C15 38 17 22 21 17C27 16 38 22 47 29Z" fill="${coat.base}"/><path d="M21 17C28 16 38 22 44 28C36 33 27 35 18.500 35C16 28 17 20 21 17Z" fill="${coat.shade}" opacity=".75"/>`
    : `<path d="M24 52C15 38 16 16 19.500 9.500C21 7.500 23 7.500 25 9C33 14 41 21 47 29Z" fill="url(#f)"/><path d="M22.500 36C21 27 21.500 20 23 16.500C29 20 34 24 38 28.500Z" fill="${coat.ear}"/>`;
}

/**
 * Drawn on the right side; `drawCritter` mirrors it for the other one. `small` only thickens the
 * devil's line, from 4 to 5.
 */
function tail(kind: CritterKind, coat: Coat, small: boolean): string {
  if (kind === 'bunny') return `<circle cx="84" cy="80" r="8.500" fill="${coat.light}"/>`;
  const stroke = `fill="none" stroke-linecap="round" stroke="${coat.shade}"`;
  if (kind === 'devil') {
    return `<path d="M76 87C90 89 95 78 89 67" ${stroke} stroke-width="${small ? 5 : 4}"/><path d="M88 54L97 68C92 66 88 67 83 71Z" fill="${coat.shade}" stroke="${coat.shade}" stroke-width="2" stroke-linejoin="round"/>`;
  }
  return `<path d="M74 87C91 91 97 78 90 68C87 63 90 58 93 58" ${stroke} stroke-width="8"/>`;
}

function marking(t: Traits, coat: Coat, kind: CritterKind): string {
  // Has to match `top` in `body`. The blaze starts 3 units higher, at 22 for a cat, and the clip
  // path cuts it off at the edge of the head.
  const top = kind === 'bunny' ? 33 : 25;
  // The centre of the eye that a patch surrounds. With a `side` of -1 and an `apart` of 14 it is
  // 36, which is also where `drawCritter` puts the left eye.
  const eye = 50 + t.side * t.apart;
  switch (t.marking) {
    case 'blaze':
      return `<path d="M45 ${top - 3}H55C54 ${top + 14} 56 ${top + 20} 61 60C62 72 38 72 39 60C44 ${top + 20} 46 ${top + 14} 45 ${top - 3}Z" fill="${coat.light}"/>`;
    case 'patch':
      return `<ellipse cx="${eye}" cy="${EYE_LINE - 2}" rx="15" ry="17" fill="${coat.shade}" opacity=".55" transform="rotate(${t.side * 18} ${eye} ${EYE_LINE})"/>`;
    case 'stripes':
      return `<path d="M50 ${top - 2}V${top + 11}M40 ${top}L41.500 ${top + 8}M60 ${top}L58.500 ${top + 8}M12 63L23 65M13 73L23 72M88 63L77 65M87 73L77 72" stroke="${coat.shade}" stroke-width="4" stroke-linecap="round" opacity=".7"/>`;
    case 'mask':
      return `<path d="M50 50C56 40 76 42 77 57C78 71 66 77 50 77C34 77 22 71 23 57C24 42 44 40 50 50Z" fill="${coat.light}" opacity=".92"/>`;
    default:
      // A marking without a case leaves the coat plain.
      return '';
  }
}

function eye(x: number, t: Traits, coat: Coat, small: boolean): string {
  const rx = (small ? 7.2 : 6.2) * t.eyes;
  const ry = (small ? 8.6 : 7.8) * t.eyes;
  // The ring reaches 2 units beyond `rx` on both sides, and the pupil inside it shrinks to 70
  // percent. With `t.eyes` at 1 and the large drawing, the ring's radius is 8.2 and the pupil's
  // 4.34.
  const ring = coat.iris
    ? `<ellipse cx="${x}" cy="${EYE_LINE}" rx="${rx + 2}" ry="${ry + 1.4}" fill="${coat.iris}"/>`
    : '';
  const width = small ? 5 : 3.6;
  // The closed lids lie directly on the coat. A dark coat needs the bright iris colour for them,
  // since its eye colour is nearly black.
  const lid = `fill="none" stroke="${coat.iris ?? coat.eye}" stroke-width="${width}" stroke-linecap="round"`;
  // The transform origin is written inline because the centre of the eye depends on `t.apart`,
  // which a fixed value in a style sheet couldn't follow.
  return (
    `<g class="eye"><g class="open" style="transform-origin:${x}px ${EYE_LINE}px">${ring}<g class="pupil"><ellipse cx="${x}" cy="${EYE_LINE}" rx="${coat.iris ? rx * 0.7 : rx}" ry="${ry}" fill="${coat.eye}"/>` +
    `<circle cx="${x + 2}" cy="${EYE_LINE - 3}" r="${small ? 2.7 : 2.3}" fill="#fff"/>${small ? '' : `<circle cx="${x - 2}" cy="${EYE_LINE + 3.4}" r="1.100" fill="#fff" opacity=".7"/>`}</g></g>` +
    `<path class="shut" d="M${x - 7} ${EYE_LINE + 1}Q${x} ${EYE_LINE + 8} ${x + 7} ${EYE_LINE + 1}" ${lid}/>` +
    `<path class="glad" d="M${x - 7} ${EYE_LINE + 3}Q${x} ${EYE_LINE - 8} ${x + 7} ${EYE_LINE + 3}" ${lid}/></g>`
  );
}

function mouth(t: Traits, line: string, small: boolean): string {
  const pen = `fill="none" stroke="${line}" stroke-width="${small ? 3 : 2.2}" stroke-linecap="round" stroke-linejoin="round"`;
  // Any mouth other than `cat` gets the plain smile, and `fang` adds a tooth to it. The sad and
  // the speaking mouth are the same for all mascots.
  const shape =
    t.mouth === 'cat'
      ? `<path d="M43.500 67.500Q47 72 50 67.500Q53 72 56.500 67.500" ${pen}/>`
      : `<path d="M43 67.500Q50 74 57 67.500" ${pen}/>${t.mouth === 'fang' ? `<path d="M52.500 70.200L54.200 74.200L56 68.800Z" fill="#fff"/>` : ''}`;
  return `<g class="calm">${shape}</g><path class="sad" d="M44 71.500Q47 67.500 50 70Q53 72.500 56 69" ${pen}/><g class="speak"><path d="M43.500 67H56.500C56.500 79 43.500 79 43.500 67Z" fill="#5a1f2b"/><path d="M46.500 74C48 71.800 52 71.800 53.500 74C51.500 76.500 48.500 76.500 46.500 74Z" fill="#f08b8b"/></g>`;
}

function extras(coat: Coat, small: boolean): string {
  // The variable is resolved by CSS where the mascot stands, so one stored drawing can serve
  // places with different mark colours.
  const mark = 'var(--zavi-critter-mark)';
  const signs =
    `<g class="zs" fill="none" stroke="${mark}" stroke-linecap="round" stroke-linejoin="round"><path class="z" d="M46 20H53L46 28H53" stroke-width="3"/><path class="z" d="M58 4H67L58 14H67" stroke-width="3.400"/></g>` +
    `<path class="drop" d="M78 33C82 39 84 42 84 44.500A6 6 0 0 1 72 44.500C72 42 74 39 78 33Z" fill="#8fc8f5" stroke="#fff" stroke-width="1.200"/>` +
    `<g class="stars" fill="#f2b632"><path d="M10 16L12.500 23L19 25L12.500 27L10 34L7.500 27L1 25L7.500 23Z"/><path d="M90 8L92.500 15L99 17L92.500 19L90 26L87.500 19L81 17L87.500 15Z"/></g>`;
  // Laptop, dots and waves exist only in the large drawing. A small mascot has to express those
  // poses without them.
  if (small) return signs;
  return (
    signs +
    `<g class="laptop"><path d="M31 74H69A3 3 0 0 1 72 77V92H28V77A3 3 0 0 1 31 74Z" fill="#39404d"/><path d="M24 92H76Q76 95.500 72 95.500H28Q24 95.500 24 92Z" fill="#596273"/><circle cx="50" cy="83" r="2.800" fill="${coat.top}"/></g>` +
    `<g class="dots" fill="${mark}"><circle cx="90" cy="33" r="2.600"/><circle cx="95" cy="22" r="3.400"/><circle cx="98" cy="8" r="4.400"/></g>` +
    `<g class="waves" fill="none" stroke="${mark}" stroke-width="3.500" stroke-linecap="round"><path d="M91 40Q95 47 91 54"/><path d="M97 35Q103 47 97 59"/></g>`
  );
}

/** `small` makes the face bolder and leaves out details that a 20 px avatar can't show. */
export function drawCritter(seed: string, kind: CritterKind, color: string, small: boolean): string {
  // The seed goes only into the traits. `color` does enter the markup, and it must be `#rrggbb`,
  // because `parse` reads three pairs of hex digits from it.
  const t = traitsOf(seed, kind);
  const coat = coatOf(color);
  const hanging = t.flop && !small;
  // A non-null `iris` doubles as the sign of a dark coat. `#3f3a33` has a brightness of about
  // 0.23, below the limit of 0.35, so it gets an outline.
  const outline = coat.iris ? ` stroke="${coat.line}" stroke-opacity=".35" stroke-width="1.600"` : '';
  const paw = t.socks ? coat.light : coat.top;
  // Blaze and mask put the light colour under the mouth. On a dark coat `coat.line` is light as
  // well and would vanish there, so a fixed brown replaces it.
  const line = t.marking === 'blaze' || t.marking === 'mask' ? '#4b2a2a' : coat.line;
  const shape = body(kind, t.girth);
  // Maps x to 100 - x, so a point at 24 lands at 76.
  const mirror = 'transform="matrix(-1 0 0 1 100 0)"';
  const flipTail = t.side === 1 ? '' : mirror;
  // The arms are added after the `lean` group is closed, so they stay in place when that group is
  // transformed, and they cover the lower edge of the body.
  const arm = (side: 'l' | 'r', x: number) =>
    `<g class="arm ${side}"><ellipse cx="${x}" cy="83" rx="6.200" ry="7.200" fill="${paw}" stroke="${coat.shade}" stroke-opacity=".45" stroke-width="1.400"/></g>`;
  // At most one ear hangs, the one on the mascot's `side`.
  const leftHangs = hanging && t.side === -1;
  const rightHangs = hanging && t.side === 1;
  // The order is the stacking: tail and ears lie behind the body, the marking is clipped to its
  // outline, and face, arms and signs follow on top. The right ear gets the same negative angle as
  // the left one, since its mirrored parent reverses the direction. The ids `f` and `b` are the
  // same in every drawing, so each needs a tree of its own, such as a shadow root.
  return (
    `<defs><linearGradient id="f" x1="0" y1="0" x2="0" y2="1"><stop offset="0" stop-color="${coat.top}"/><stop offset=".55" stop-color="${coat.base}"/><stop offset="1" stop-color="${coat.base}"/></linearGradient><clipPath id="b"><path d="${shape}"/></clipPath></defs>` +
    `<ellipse class="shadow" cx="50" cy="94.500" rx="31" ry="4"/>` +
    `<g class="figure"><g ${flipTail}><g class="tail">${tail(kind, coat, small)}</g></g><g class="lean">` +
    `<g class="ears"><g class="ear l"><g transform="rotate(${-t.earTilt} 32 40)">${ear(kind, coat, leftHangs)}</g></g><g ${mirror}><g class="ear r"><g transform="rotate(${-t.earTilt} 32 40)">${ear(kind, coat, rightHangs)}</g></g></g></g>` +
    `<path d="${shape}" fill="url(#f)"${outline}/>` +
    `<g clip-path="url(#b)"><ellipse cx="50" cy="100" rx="${t.girth}" ry="15" fill="${coat.shade}" opacity=".28"/><g class="coat">${marking(t, coat, kind)}</g></g>` +
    `<g class="face">${small ? '' : `<g fill="#f0697a" opacity=".34"><ellipse cx="${50 - t.apart - 8}" cy="68" rx="5" ry="3.200"/><ellipse cx="${50 + t.apart + 8}" cy="68" rx="5" ry="3.200"/></g>`}` +
    eye(50 - t.apart, t, coat, small) +
    eye(50 + t.apart, t, coat, small) +
    `<path class="brows" d="M${50 - t.apart - 6} 45L${50 - t.apart + 5} 41M${50 + t.apart + 6} 45L${50 + t.apart - 5} 41" fill="none" stroke="${coat.line}" stroke-width="3" stroke-linecap="round"/>` +
    `<path d="M46.800 62.500H53.200Q52.500 66.500 50 67.300Q47.500 66.500 46.800 62.500Z" fill="${kind === 'devil' ? line : '#c9525f'}" stroke="${kind === 'devil' ? line : '#c9525f'}" stroke-linejoin="round"/>` +
    `${mouth(t, line, small)}</g></g>${arm('l', 38)}${arm('r', 62)}</g>` +
    extras(coat, small)
  );
}
