/** `npm run bench` runs every `*.bench.ts` here; `npm run bench start` only those with "start" in their name. */
import { readdirSync } from 'node:fs';
import { findChromium } from 'desktop-standin/chromium-program';

const wanted = process.argv.slice(2);
const files = readdirSync(new URL('.', import.meta.url)).filter((name) => /\.bench\.tsx?$/.test(name));
const chosen = files.filter((name) => wanted.length === 0 || wanted.some((word) => name.includes(word)));
if (chosen.length === 0) throw new Error(`No bench fits; there are ${files.join(', ')}`);
// Figures can only be compared when the browser drew in the same way.
const { path, args } = await findChromium();
console.info(['Measured in', path, ...args].join(' '));
for (const name of chosen) await ((await import(`./${name}`)) as { default: () => Promise<void> }).default();
