/** Rules for the window of a running call. The main page requests it, and the application process opens it. */

/** The only frame name under which the main page may open a window. */
export const CALL_FRAME = 'zavi-voice-call';

export const CALL_MIN = { width: 360, height: 520 };

/** Returns the size of the call window. `wide` makes room for several agents side by side. */
export const callSize = (wide: boolean) => ({ width: wide ? 480 : 400, height: 620 });

/** Whether an address is the call page in the same folder as its opener, with any query and fragment. */
export function isCallPage(address: string, opener: string): boolean {
  const [page, from] = [URL.parse(address), URL.parse(opener)];
  if (!page || !from || !['file:', 'http:'].includes(page.protocol)) return false;
  const folder = from.pathname.slice(0, from.pathname.lastIndexOf('/') + 1);
  return page.protocol === from.protocol && page.host === from.host && page.pathname === `${folder}call.html`;
}

interface CallFeatures {
  width: number;
  height: number;
  background?: string;
}

/** Parses the window features that the main page requests, such as `width=400,height=620,bg=0b0d10`. */
export function parseCallFeatures(features: string): CallFeatures {
  const wishes = new Map(
    features.split(',').map((part) => {
      const [name = '', ...value] = part.split('=');
      return [name.trim().toLowerCase(), value.join('=').trim()];
    }),
  );
  const length = (name: string, otherwise: number, least: number) => {
    const wish = Number(wishes.get(name));
    return wish > 0 && Number.isFinite(wish) ? Math.round(Math.max(least, Math.min(1200, wish))) : otherwise;
  };
  const colour = wishes.get('bg') ?? '';
  return {
    width: length('width', 420, CALL_MIN.width),
    height: length('height', 680, CALL_MIN.height),
    ...(/^[0-9a-f]{6}$/i.test(colour) && { background: `#${colour}` }),
  };
}
