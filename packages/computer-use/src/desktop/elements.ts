import { setTimeout as wait } from 'node:timers/promises';
import { contains, controlsBeside } from '../floating/floating-window';
import { IS_MAC } from '../platform';
import { missing, Refusal } from '../refusal';
import { textOf } from '../values';
import { mouseClick } from './input';
import { NOT_RUNNING } from './mac-scripts';
import { system } from './system';
import type { ElementScan, ScreenElement } from './system-actions';

const MAX_NAMED = 15;

/** The controls of the app, or of whatever is in front when it can't be brought there. */
export async function scanElements(app: unknown): Promise<ElementScan> {
  const name = textOf(app);
  if (name) {
    const answer = await system.activate(name).catch(() => null);
    // Another app's controls would be taken for its own.
    if (answer === NOT_RUNNING)
      throw new Refusal(
        `${name} läuft nicht -- erst mit os_launch_app öffnen oder app weglassen.`,
        `${name} isn't running.`,
        `${name} läuft nicht.`,
      );
    await wait(300);
  }
  const scan: ElementScan | null = await system.scan();
  const found = Array.isArray(scan?.elements) ? scan.elements : [];
  return { ...scan, elements: found.filter((element) => hasPlace(element) && !isOurs(element)) };
}

/** Since macOS 15 what the small windows say is read off the screen too: approvals, and what other agents do. */
const isOurs = ({ role, x, y, width, height }: ScreenElement): boolean =>
  IS_MAC &&
  role === 'Text' &&
  controlsBeside('main').some((area) => contains(area, { x: x + width / 2, y: y + height / 2 }));

/** Without one, a click would land in the screen's corner. */
const hasPlace = (element: ScreenElement | null): boolean =>
  element !== null &&
  [element.x, element.y, element.width, element.height].every(Number.isFinite) &&
  element.width > 0 &&
  element.height > 0;

export async function clickByLabel(label: unknown, button: unknown, app: unknown) {
  const wanted = textOf(label);
  if (!wanted) throw missing('label');
  const scan = await scanElements(app);
  const element = findElement(scan.elements, wanted);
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
  await mouseClick(x, y, button);
  return { clicked: element.label, app: scan.app, x, y, role: element.role };
}

/** The same label, else one that contains it, else one that it contains. */
function findElement<T extends { label?: unknown }>(elements: T[], label: string): T | undefined {
  const wanted = label.toLowerCase();
  const of = ({ label }: T) => String(label ?? '').toLowerCase();
  return (
    elements.find((element) => of(element) === wanted) ??
    elements.find((element) => of(element).includes(wanted)) ??
    elements.find((element) => of(element).length > 1 && wanted.includes(of(element)))
  );
}
