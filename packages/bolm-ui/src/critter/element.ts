/*
 * Defines the `zavi-critter` element, which draws a mascot into its shadow root and brings it to
 * life. Attributes that affect the look lead to `#draw`, which fills the SVG with a copy of a
 * stored drawing. Every change also leads to `#behave`, which sets the pose on the SVG and
 * subscribes to the shared timer and pointer. `#draw` has to run first, since it sets
 * `data-large`, which `#behave` reads. The subscriptions' end functions collect in `#ends`, and
 * `#rest` calls them before new ones are made and when the element leaves the page.
 */
import { repeatAnimations } from '../repeat-animations';
import { drawCritter } from './drawing';
import { follow, type Living, live, watchVisible } from './life';
import { critterColorOf, critterKindOf, isCritterKind, isHexColor } from './look';
import { poseOf } from './poses';
import { critterStyles } from './styles';
import { isMotionReduced, onReducedMotion } from './surroundings';

const SVG = 'http://www.w3.org/2000/svg';
const DEFAULT_SIZE = 32;
/** Up to this size, the face is drawn bolder and small details are left out. */
const SMALL_PX = 28;
/** From this size on, a calm mascot breathes. */
const LARGE_PX = 37;
const GESTURE_MS = 400;
const SMALL_GESTURE_MS = 150;
const LOOKS = ['seed', 'kind', 'color', 'lod', 'size', 'frame'];

// View boxes: the whole drawing, or only the figure, for mascots that stand on a line of text.
const FIELD = '-3 -3 106 106';
/**
 * A tighter box enlarges the figure: at 24 px, a unit takes 24/94 = 0.26 px instead of 24/106 =
 * 0.23 px.
 */
const SMALL_FIELD = '3 2 94 94';
const FIGURE = '8 4 84 92';

/** Parsed drawings. An agent's mascot is next to each of its messages, and copying is much cheaper than parsing. */
const drawings = new Map<string, SVGSVGElement>();
const DRAWINGS_MAX = 200;

/**
 * The key has to name everything that `draw` depends on, or different mascots would share a
 * drawing.
 */
function drawingOf(key: string, draw: () => string): DocumentFragment {
  let stored = drawings.get(key);
  if (!stored) {
    stored = document.createElementNS(SVG, 'svg');
    stored.innerHTML = draw();
    if (drawings.size >= DRAWINGS_MAX) drawings.clear();
    drawings.set(key, stored);
  }
  const copy = document.createDocumentFragment();
  // Appending moves nodes, so they are taken from a clone and the stored drawing stays complete.
  copy.append(...(stored.cloneNode(true) as Element).childNodes);
  return copy;
}

let sheet: CSSStyleSheet | undefined;

// Tests without a DOM import this module too.
const Base = typeof HTMLElement === 'undefined' ? (class {} as typeof HTMLElement) : HTMLElement;

class CritterElement extends Base implements Living {
  static readonly observedAttributes = [...LOOKS, 'state', 'motion', 'track', 'interactive'];

  #svg: SVGSVGElement | null = null;
  /**
   * The key of the drawing now shown, empty until the first one.
   */
  #drawn = '';
  #ends: (() => void)[] = [];
  #endQuery: (() => void) | undefined;
  /** Stops watching whether the mascot is visible. Not called on changes of state, which are frequent. */
  #endWatch: (() => void) | undefined;
  #visible = false;

  connectedCallback(): void {
    // This callback runs again when the element is moved, but a shadow root can be attached only
    // once.
    if (!this.#svg) {
      const root = this.attachShadow({ mode: 'open' });
      if (!sheet) {
        sheet = new CSSStyleSheet();
        sheet.replaceSync(critterStyles);
      }
      root.adoptedStyleSheets = [sheet];
      this.#svg = document.createElementNS(SVG, 'svg') as SVGSVGElement;
      this.#svg.setAttribute('aria-hidden', 'true');
      root.append(this.#svg);
    }
    // `#behave` returns before its own watch when motion is reduced, so a lazy mascot needs this
    // one to be drawn at all.
    if (this.hasAttribute('lazy')) this.#endWatch ??= watchVisible(this, this);
    this.#draw();
    this.#behave();
    this.#endQuery = onReducedMotion(this.#behave);
  }

  disconnectedCallback(): void {
    this.#endQuery?.();
    this.#endWatch?.();
    this.#endWatch = undefined;
    this.#rest();
  }

  attributeChangedCallback(name: string, before: string | null, after: string | null): void {
    // Attributes set before the first connection arrive while there is no SVG yet;
    // `connectedCallback` reads them later.
    if (before === after || !this.isConnected || !this.#svg) return;
    if (LOOKS.includes(name)) this.#draw();
    this.#behave();
  }

  gesture(): void {
    const svg = this.#svg;
    if (!svg || !this.#visible || document.hidden) return;
    const asleep = svg.getAttribute('data-pose') === 'sleep';
    // Awake, three of four gestures are blinks. Asleep, only the ear flicks.
    const name = !asleep && Math.random() < 0.75 ? 'data-blink' : 'data-flick';
    svg.setAttribute(name, '');
    setTimeout(
      () => svg.removeAttribute(name),
      svg.hasAttribute('data-large') ? GESTURE_MS : SMALL_GESTURE_MS,
    );
  }

  look(x: number, y: number): void {
    if (!this.#visible || !this.#svg) return;
    const box = this.getBoundingClientRect();
    const dx = x - box.left - box.width / 2;
    const dy = y - box.top - box.height / 2;
    // A distant pointer turns the eyes fully, a pointer over the mascot only slightly.
    const reach = Math.max(Math.hypot(dx, dy), box.width * 1.5, 1);
    // For a mascot 32 px wide, `reach` is at least 48. A pointer 24 px to the right gives 24 / 48
    // * 1.3 = 0.65, and one 96 px away gives the full 1.3.
    this.#svg.style.setProperty('--x', ((dx / reach) * 1.3).toFixed(2));
    this.#svg.style.setProperty('--y', ((dy / reach) * 1.3).toFixed(2));
  }

  onScreen(visible: boolean): void {
    this.#visible = visible;
    // `#visible` is set before this call, because `#draw` would otherwise keep waiting.
    if (visible && !this.#drawn) this.#draw();
    this.#svg?.toggleAttribute('data-away', !visible);
  }

  #size(): number {
    const size = Number(this.getAttribute('size'));
    // A missing, non-numeric, zero or negative size ends up here as the default.
    return size > 0 ? size : DEFAULT_SIZE;
  }

  #draw(): void {
    const svg = this.#svg;
    if (!svg) return;
    const size = this.#size();
    const seed = this.getAttribute('seed') || 'zavi';
    const givenKind = this.getAttribute('kind');
    const kind = isCritterKind(givenKind) ? givenKind : critterKindOf(seed);
    const givenColor = this.getAttribute('color');
    const color = isHexColor(givenColor) ? givenColor : critterColorOf(seed);
    const small = this.getAttribute('lod') === 's' || size <= SMALL_PX;
    svg.setAttribute('width', String(size));
    svg.setAttribute('height', String(size));
    svg.setAttribute('viewBox', this.getAttribute('frame') === 'body' ? FIGURE : small ? SMALL_FIELD : FIELD);
    svg.toggleAttribute('data-large', size >= LARGE_PX);
    // The size counts only through `small`. Going from 40 to 48 px keeps the drawing, while going
    // from 24 to 40 px replaces it.
    const drawn = [seed, kind, color, small].join('\n');
    const waits = !this.#drawn && !this.#visible && this.hasAttribute('lazy');
    // Width and height are already set at this point, so a waiting mascot takes up its final
    // space.
    if (waits || drawn === this.#drawn) return;
    this.#drawn = drawn;
    svg.replaceChildren(drawingOf(drawn, () => drawCritter(seed, kind, color, small)));
  }

  /**
   * An arrow function, so that it keeps `this` when passed to `onReducedMotion`.
   */
  #behave = (): void => {
    const svg = this.#svg;
    if (!svg) return;
    this.#rest();
    const pose = poseOf(this.getAttribute('state'));
    // The system's preference for reduced motion overrides the attribute.
    const motion = isMotionReduced() ? 'reduce' : (this.getAttribute('motion') ?? 'full');
    svg.setAttribute('data-pose', pose);
    if (motion === 'reduce') {
      svg.removeAttribute('data-move');
      return;
    }
    svg.setAttribute('data-move', motion === 'lite' ? 'lite' : 'full');
    this.#endWatch ??= watchVisible(this, this);
    // Lite motion goes without gestures but can still follow the pointer and hop.
    if (motion !== 'lite') this.#ends.push(live(this));
    if (pose === 'work' || pose === 'think')
      this.#ends.push(repeatAnimations(svg, svg.hasAttribute('data-large')));
    const mayLook = pose === 'idle' || pose === 'wait' || pose === 'talk' || pose === 'listen';
    if (this.getAttribute('track') !== 'false' && mayLook) this.#ends.push(follow(this));
    if (this.getAttribute('interactive') !== 'false') {
      const hop = () => {
        svg.setAttribute('data-hop', '');
        setTimeout(() => svg.removeAttribute('data-hop'), 560);
      };
      this.addEventListener('pointerdown', hop);
      this.#ends.push(() => this.removeEventListener('pointerdown', hop));
    }
  };

  #rest(): void {
    // `splice` empties the list, so each end function runs only once.
    for (const end of this.#ends.splice(0)) end();
    this.#svg?.style.removeProperty('--x');
    this.#svg?.style.removeProperty('--y');
  }
}

export function defineCritter(): void {
  // Defining a name twice throws an error, hence the check.
  if (typeof customElements !== 'undefined' && !customElements.get('zavi-critter')) {
    customElements.define('zavi-critter', CritterElement);
  }
}
