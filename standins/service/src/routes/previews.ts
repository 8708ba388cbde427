/*
 * Lets a person list, open, stop, restart, share and delete previews, and serves the HTML behind
 * them. The routes that act on one preview fetch its row through `previewOf` and mostly hand it to
 * the previews service, which holds the rows. The two `/_previews` routes are public and find the
 * row by its id alone, without asking whose it is.
 */
import { z } from 'zod';
import type { Call } from '../http/call';
import { notFound } from '../http/errors';
import { Reply } from '../http/reply';
import { del, get, post, type Route } from '../http/route';

function previewOf(call: Call) {
  const row = call.service.previews.rows.get(call.param('preview'));
  // A preview that exists but has its home elsewhere gives the same 404 as an unknown id, so the
  // answer doesn't reveal that it exists.
  if (!row || !call.world.isHome(row, call.user.id, call.org)) throw notFound('Preview not found');
  return row;
}

/** Serves the pages that previews show. */
const page = (call: Call) => {
  const row = call.service.previews.rows.get(call.param('preview'));
  // An address without a page name uses the empty key of `pages`. A preview that isn't live, an
  // unknown page and an empty page all end in the 404 below.
  const html = row?.status === 'live' && row.pages[call.params.page ?? ''];
  return html ? Reply.html(200, html) : Reply.html(404, '<h1>404</h1>');
};

export const previewRoutes: Route[] = [
  get('/bolm/previews', (call) => {
    const { previews } = call.service;
    const mine = [...previews.rows.values()].filter((row) => call.world.isHome(row, call.user.id, call.org));
    return { previews: mine.map((row) => previews.view(row)), idle_minutes: 60, archive_days: 14 };
  }),
  get('/bolm/previews/:preview', (call) => call.service.previews.view(previewOf(call))),
  post('/bolm/previews/:preview/open', (call) => ({ url: previewOf(call).url })),
  post('/bolm/previews/host/:preview/open', (call) => {
    const { to } = call.body(z.object({ to: z.string() }));
    // A relative `to` is resolved against the preview's own address: `b` replaces what follows the
    // last slash of the path, while `/b` replaces the whole path.
    return { url: new URL(to, previewOf(call).url).href };
  }),
  post('/bolm/previews/:preview/stop', (call) => {
    const row = previewOf(call);
    const status = row.kind === 'static' ? 'archived' : 'stopped';
    return { preview: call.service.previews.change(row, { status, stop_reason: 'manual' }) };
  }),
  post('/bolm/previews/:preview/restart', (call) => ({
    restored: call.service.previews.restart(previewOf(call), call.service.pace),
  })),
  post('/bolm/previews/:preview/shares', (call) => {
    const { expires_in } = call.body(z.object({ expires_in: z.enum(['1h', '24h', '7d']) }));
    return call.service.previews.share(previewOf(call), expires_in);
  }),
  del('/bolm/previews/:preview/shares/:share', (call) => {
    const row = previewOf(call);
    // An unknown share id changes nothing and isn't an error.
    row.shares = row.shares.filter((share) => share.id !== call.param('share'));
  }),
  del('/bolm/previews/:preview', (call) => call.service.previews.remove(previewOf(call))),
  get('/_previews/:preview/', page, 'public'),
  get('/_previews/:preview/:page', page, 'public'),
];
