import type { Plugin } from 'vite';
import { PERSON_KEY } from '../src/renderer/src/store/place/person-key';

const FILE = 'assets/preload-session.js';
/** The modules that the main page imports once it knows that a person is signed in. */
const SESSION = /\/app\/(session-work|workspace-layout)\.tsx?$/;

/**
 * Preloads the code for signed-in people, which is most of it, while the main page is still starting. Otherwise, the
 * service's first responses would wait for it. While signed out, preloading would only delay the sign-in page.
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
