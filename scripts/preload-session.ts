import type { Plugin } from 'vite';
import { PERSON_KEY } from '../src/renderer/src/store/person-key';

const FILE = 'assets/preload-session.js';
/** What the main page asks for once it knows that somebody is signed in. */
const SESSION = /\/app\/(session-work|workspace-layout)\.tsx?$/;

/**
 * Most of the code is what a session needs. The browser reads it while the main page still starts, or the service's
 * first answers would wait for it; the sign-in would only start later.
 */
export const preloadSession: Plugin = {
  name: 'preload-session',
  generateBundle(_, bundle) {
    const chunks = Object.values(bundle).flatMap((file) => (file.type === 'chunk' ? [file] : []));
    const session = chunks.filter(({ facadeModuleId }) => SESSION.test(facadeModuleId ?? ''));
    if (session.length < 2) this.error("The session's code isn't where it was");
    const files = new Set(session.flatMap(({ fileName, imports }) => [fileName, ...imports]));
    const source = `if (localStorage.getItem('${PERSON_KEY}'))
  for (const href of ${JSON.stringify([...files])})
    document.head.append(Object.assign(document.createElement('link'), { rel: 'modulepreload', crossOrigin: '', href }));
`;
    this.emitFile({ type: 'asset', fileName: FILE, source });
  },
  transformIndexHtml: {
    order: 'post',
    handler: (html, { path, bundle }) =>
      bundle && path === '/index.html'
        ? [{ tag: 'script', attrs: { src: `./${FILE}` }, injectTo: 'head' }]
        : html,
  },
};
