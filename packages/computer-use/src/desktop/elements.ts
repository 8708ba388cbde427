import { setTimeout as wait } from 'node:timers/promises';
import { contains, controlsOfOtherWindows } from '../floating/floating-window';
import { isSameApp, OTHER_APP } from '../guards/input-guard';
import { IS_MAC } from '../platform';
import { missing, Refusal } from '../refusal';
import { textOf } from '../values';
import { mouseClick } from './input';
import { inputCheck } from './input-check';
import { NOT_RUNNING } from './mac-scripts';
import type { ScreenSnapshot, SnapshotApp } from './snapshot';
import { screenSnapshot, system } from './system';
import type { ElementScan, ScreenElement } from './system-actions';

const MAX_NAMED = 15;

const words = (name: unknown): string[] =>
  textOf(name)
    .toLowerCase()
    .split(/[^\p{L}\p{N}]+/u)
    .filter(Boolean);

/** Whether a name ends with a word of the other one. A number after it, mostly a version, must be the same too. */
function endsLike(name: unknown, other: unknown): boolean {
  const all = words(name);
  const end = all.slice(all.findLastIndex((word) => /\p{L}/u.test(word)));
  return end.length > 0 && end.every((word) => words(other).includes(word));
}

/** Whether two names can mean the same app, such as "VS Code" and "Visual Studio Code": by the last word of one. */
const areSimilar = (one: unknown, other: unknown): boolean => endsLike(one, other) || endsLike(other, one);

/**
 * Returns the controls of the named app, or of the app in front if none is named. Calls `begun` when it begins to read
 * them.
 */
export async function scanElements(app: unknown, begun = async () => {}): Promise<ElementScan> {
  const name = textOf(app);
  let isInFront = true;
  if (name) {
    // An app may need a moment to come to the front. Windows may report that as a failure.
    const activate = () => system.activate(name).finally(() => wait(300));
    const answer = await activate()
      .catch(activate)
      .catch(() => {
        isInFront = false;
      });
    // Fail here, or the controls of the app in front would be taken for this app's.
    if (answer === NOT_RUNNING)
      throw new Refusal(
        `${name} läuft nicht -- erst mit os_launch_app öffnen oder app weglassen.`,
        `${name} isn't running.`,
        `${name} läuft nicht.`,
      );
  }
  const [scan] = await Promise.all([system.scan() as Promise<ElementScan | null>, begun()]);
  // The system may not know the app by this name.
  if (!isInFront && !areSimilar(name, scan?.app))
    throw new Refusal(
      `${name} ist nicht nach vorne zu holen -- mit os_window_list nachsehen, wie die App heißt, oder app weglassen.`,
      `${name} couldn't be brought to the front.`,
      `${name} ist nicht nach vorne zu holen.`,
    );
  const found = Array.isArray(scan?.elements) ? scan.elements : [];
  return { ...scan, elements: found.filter((element) => hasPlace(element) && !isOurs(element)) };
}

/** Whether a text is in one of this application's floating windows. Since macOS 15, text recognition sees them. */
const isOurs = ({ role, x, y, width, height }: ScreenElement): boolean =>
  IS_MAC &&
  role === 'Text' &&
  controlsOfOtherWindows('main').some((area) => contains(area, { x: x + width / 2, y: y + height / 2 }));

/** Whether a control has a position. Without one, a click would land in the corner of the screen. */
const hasPlace = (element: ScreenElement | null): boolean =>
  element !== null &&
  [element.x, element.y, element.width, element.height].every(Number.isFinite) &&
  element.width > 0 &&
  element.height > 0;

export async function clickByLabel(label: unknown, button: unknown, app: unknown) {
  const wanted = textOf(label);
  if (!wanted) throw missing('label');
  let front: SnapshotApp | null = null;
  const scan = await scanElements(app, async () => {
    front = (await screenSnapshot()).front;
  });
  const check = inputCheck.getStore();
  // The person has allowed a click on this label, not on a similar one.
  const element = findElement(scan.elements, wanted, check?.elsewhere !== undefined);
  if (!element) {
    const known = scan.elements.slice(0, MAX_NAMED).map(({ label }) => label);
    throw new Refusal(
      `Element „${label}“ nicht gefunden in ${scan.app}. Vorhanden: ${known.join(', ')}`,
      `No control “${label}” in ${scan.app}.`,
      `Element „${label}“ nicht gefunden in ${scan.app}.`,
    );
  }
  const x = element.x + Math.round(element.width / 2);
  const y = element.y + Math.round(element.height / 2);
  // Reading the controls takes a while, in which the person may switch apps.
  const elsewhere = (now: ScreenSnapshot) =>
    check?.elsewhere?.(now) ?? (front && !isSameApp(now.front, front) ? OTHER_APP : null);
  await inputCheck.run({ ...check, elsewhere }, mouseClick, x, y, button);
  return { clicked: element.label, app: scan.app, x, y, role: element.role };
}

const hasOnlySigns = (text: string): boolean => !/[\p{L}\p{M}\p{N}]/u.test(text);

/**
 * Finds the element with this label, else one with only signs around it, as in "Next >". Unless `exactly` is set, it
 * then takes an element whose label contains the given one, else one whose label is contained in it.
 */
function findElement<T extends { label?: unknown }>(
  elements: T[],
  label: string,
  exactly: boolean,
): T | undefined {
  const plain = (text: string) => text.normalize('NFC').toLowerCase();
  const wanted = plain(label);
  const of = ({ label }: T) => plain(String(label ?? ''));
  const holding = elements.filter((element) => of(element).includes(wanted));
  const found =
    holding.find((element) => of(element) === wanted) ??
    holding.find((element) => hasOnlySigns(of(element).replace(wanted, '')));
  if (found || exactly) return found;
  return holding[0] ?? elements.find((element) => of(element).length > 1 && wanted.includes(of(element)));
}
