/** `npm run bench` runs all `*.bench.ts` files. `npm run bench start` only runs those with "start" in their name. */
import { readdirSync } from 'node:fs';
import { findChromium } from 'desktop-standin/chromium-program';

const wanted = process.argv.slice(2);
const files = readdirSync(new URL('.', import.meta.url)).filter((name) => /\.bench\.tsx?$/.test(name));
const chosen = files.filter((name) => wanted.length === 0 || wanted.some((word) => name.includes(word)));
if (chosen.length === 0) throw new Error(`No bench fits; there are ${files.join(', ')}`);
// Print the browser and its options, because results from different ones can't be compared.
const { path, args } = await findChromium();
console.info(['Measured in', path, ...args].join(' '));
for (const name of chosen) await ((await import(`./${name}`)) as { default: () => Promise<void> }).default();
