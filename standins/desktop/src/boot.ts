/**
 * Makes a plain Node process an application process on the stand-in:
 * `node --import tsx --import <this file> out/main/index.js`.
 */
import { register } from 'node:module';
import { dirname, resolve } from 'node:path';
import { pathToFileURL } from 'node:url';

// Compiled, the file beside this one ends differently.
const standin = import.meta.url.replace(/boot(\.\w+)(\?.*)?$/, 'electron$1');
/** The application can be shown as another system has it: its own code is told this platform, nothing else is. */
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
