/**
 * Makes a plain Node process an application process on the stand-in:
 * `node --import tsx --import <this file> out/main/index.js`.
 */
import { register } from 'node:module';

// Compiled, the file beside this one ends differently.
const standin = import.meta.url.replace(/boot(\.\w+)(\?.*)?$/, 'electron$1');
const resolveElectron = `
export const resolve = (name, context, next) =>
  name === 'electron' || name === 'electron/main'
    ? { url: ${JSON.stringify(standin)}, format: 'module', shortCircuit: true }
    : next(name, context);`;
register(`data:text/javascript,${encodeURIComponent(resolveElectron)}`);

await import('./run');
