import { setTimeout as wait } from 'node:timers/promises';
import { contains, controlsOfOtherWindows } from '../floating/floating-window';
import { IS_MAC } from '../platform';
import { missing, Refusal } from '../refusal';
import { textOf } from '../values';
import { mouseClick } from './input';
import { NOT_RUNNING } from './mac-scripts';
import { system } from './system';
import type { ElementScan, ScreenElement } from './system-actions';

const MAX_NAMED = 15;

/** Returns the controls of the named app, or of the app in front if none is named or it can't be activated. */
export async function scanElements(app: unknown): Promise<ElementScan> {
  const name = textOf(app);
  if (name) {
    const answer = await system.activate(name).catch(() => null);
    // Fail here, or the controls of the app in front would be taken for this app's.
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

/** Finds the element with this label, else one whose label contains it, else one whose label is contained in it. */
function findElement<T extends { label?: unknown }>(elements: T[], label: string): T | undefined {
  const wanted = label.toLowerCase();
  const of = ({ label }: T) => String(label ?? '').toLowerCase();
  return (
    elements.find((element) => of(element) === wanted) ??
    elements.find((element) => of(element).includes(wanted)) ??
    elements.find((element) => of(element).length > 1 && wanted.includes(of(element)))
  );
}
