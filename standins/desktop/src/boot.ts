/**
 * Runs the application in plain Node, with the stand-in instead of Electron:
 * `node --import tsx --import <this file> out/main/index.js`.
 */
import { register } from 'node:module';
import { dirname, resolve } from 'node:path';
import { pathToFileURL } from 'node:url';

// The file name ends in `.ts`, or in `.js` if the stand-in has been compiled.
const standin = import.meta.url.replace(/boot(\.\w+)(\?.*)?$/, 'electron$1');
/** Replaces `process.platform` in the application's own code, so that it behaves as on another system. */
const platform = process.env.BOLM_STANDIN_PLATFORM;
const application = pathToFileURL(dirname(resolve(process.argv[1] ?? '.'))).href;
const tellPlatform = `
export const load = async (url, context, next) => {
  const loaded = await next(url, context);
  if (!url.startsWith(${JSON.stringify(`${application}/`)})) return loaded;
  const source = Buffer.from(loaded.source).toString();
  return { ...loaded, source: source.replaceAll('process.platform', ${JSON.stringify(JSON.stringify(platform))}) };
};`;
const resolveElectron = `
export const resolve = (name, context, next) =>
  name === 'electron' || name === 'electron/main'
    ? { url: ${JSON.stringify(standin)}, format: 'module', shortCircuit: true }
    : next(name, context);`;
register(`data:text/javascript,${encodeURIComponent(resolveElectron + (platform ? tellPlatform : ''))}`);

await import('./run');
