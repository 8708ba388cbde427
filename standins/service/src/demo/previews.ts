/*
 * Provides the previews of the demo together with the HTML of their pages. `page` wraps a body in
 * a document with common styles, and `previews` combines shared defaults, owner data and such
 * pages into rows. The links in a page have to match the keys under which the row stores its
 * pages.
 */
import type { Preview, PreviewShare } from '@/lib/records/previews';
import type { Home } from '../world/types';

/**
 * `pages` maps a path without its leading slash to a whole document. The empty key is the start
 * page.
 */
export type PreviewRow = Preview & Home & { shares: PreviewShare[]; pages: Record<string, string> };

/**
 * `title` and `body` are inserted as they stand, so they must already be HTML. The body brings its
 * own `header` and `main`; the classes `row` and `lamp` exist for its content. `ground` changes
 * only the background of the page.
 */
const page = (title: string, body: string, ground = '#f7f1e6') => `<!doctype html>
<html lang="de"><meta charset="utf-8"><title>${title}</title>
<style>
  body { margin: 0; background: ${ground}; color: #2b241a; font: 17px/1.6 Georgia, serif }
  header, main { max-width: 880px; margin: auto; padding: 28px 32px }
  header { display: flex; gap: 24px; align-items: baseline }
  header b { flex: 1; font-size: 20px }
  a { color: #8a4b12 }
  h1 { font-size: clamp(34px, 6vw, 60px); line-height: 1.1; margin: 32px 0 12px }
  .row { display: grid; grid-template-columns: repeat(auto-fit, minmax(180px, 1fr)); gap: 20px; margin-top: 36px }
  .row div { padding: 20px; border-radius: 14px; background: #fffaf0; box-shadow: 0 1px 3px #0002 }
  .lamp { height: 220px; border-radius: 18px; background: radial-gradient(circle at 50% 45%, #ffd99a, #d98a45 34%, #2c3242 72%) }
</style>${body}</html>`;

/**
 * Shared by both pages of the lantern's site. `/` leads to the page with the empty key and
 * `/werkstatt` to the key `werkstatt`, so renaming a key means changing the link too.
 */
const lantern = `<header><b>Nordlicht Leuchten</b><a href="/">Strandlaterne</a><a href="/werkstatt">Werkstatt</a></header>`;

/**
 * Has to be spread before a row's own properties. The stopped preview relies on this when it
 * replaces the null `stop_reason` with 'idle'. The spread is shallow, so all rows hold the same
 * `shares` array: assign a new one instead of adding to it.
 */
const base: Pick<Preview, 'favicon' | 'status_detail' | 'stop_reason'> & { shares: [] } = {
  favicon: null,
  status_detail: null,
  stop_reason: null,
  shares: [],
};
const workshop = { org_id: 'org_nordlicht', owner_id: 'u_mira' };

/**
 * A function, so each call returns new rows and new `pages` objects. Static previews have a
 * `path`, while the one of kind 'server' has a `port`.
 */
export const previews = (): PreviewRow[] => [
  {
    ...base,
    ...workshop,
    id: 'strandlaterne',
    agent_id: 'a_ida',
    kind: 'static',
    path: 'seiten/strandlaterne',
    title: 'Strandlaterne · Nordlicht Leuchten',
    url: 'https://strandlaterne.preview.zavi-bolm.example/',
    status: 'live',
    pages: {
      '': page(
        'Strandlaterne · Nordlicht Leuchten',
        `${lantern}<main><div class="lamp"></div><h1>Wie der letzte Abend am Meer.</h1>
        <p>Messing, Leinen und ein bisschen Wind. Von Hand gebogen in Kiel, zwölf Stück in der Woche.</p>
        <div class="row"><div><b>189 €</b><br>mit Schirm und Kabel</div><div><b>Messing</b><br>gebürstet, nicht lackiert</div>
        <div><b>Leinen</b><br>aus Flensburg</div></div></main>`,
      ),
      werkstatt: page(
        'Die Werkstatt',
        `${lantern}<main><h1>Hier entsteht Licht.</h1><p>Montag bis Freitag, 9 bis 17 Uhr. Zuschauen ist erlaubt, Anfassen auch.</p></main>`,
        '#e9efe9',
      ),
    },
  },
  {
    ...base,
    ...workshop,
    id: 'etiketten',
    agent_id: 'a_otto',
    kind: 'server',
    port: 5173,
    title: 'Etiketten',
    url: 'https://etiketten.preview.zavi-bolm.example/',
    status: 'stopped',
    stop_reason: 'idle',
    pages: {
      '': page('Etiketten', '<main><h1>Etiketten drucken</h1><p>24 Stück, A4, ohne Sternchen.</p></main>'),
    },
  },
  {
    ...base,
    org_id: 'org_riverside',
    owner_id: 'u_sofia',
    id: 'regatta',
    agent_id: 'a_finn',
    kind: 'static',
    path: 'site',
    title: 'Spring Regatta',
    url: 'https://regatta.preview.zavi-bolm.example/',
    status: 'live',
    pages: {
      '': page(
        'Spring Regatta',
        '<main><h1>Spring Regatta</h1><p>Three crews, one river, plenty of sandwiches.</p></main>',
        '#e6eef5',
      ),
    },
  },
];
