import { type Display, type Rectangle, screen } from 'electron';
import { z } from 'zod';
import { dependencies, type SettingsFile } from '../setup';
import { capsule } from './capsule';
import { type CapsulePlacement, placementOf } from './place';

const PLACEMENT = z.object({ cx: z.number(), top: z.number() });

const POSITIONS = z
  .object({
    /** Where the person has left the capsule, by display id. */
    positions: z.record(z.string(), PLACEMENT).catch({}),
    /** The display on which the capsule floats; null while it is at its usual place at the top edge. */
    displayId: z.string().nullable().catch(null),
    /** The display at whose top edge the capsule is when it doesn't float; null or missing for the primary one. */
    dockDisplayId: z.string().nullish().catch(null),
  })
  .catch({ positions: {}, displayId: null });

const keys = { overlay: POSITIONS };
let opened: SettingsFile<typeof keys> | undefined;

function file(): SettingsFile<typeof keys> {
  opened ??= dependencies().settingsFile('os-overlay', keys);
  return opened;
}

const read = () => file().get('overlay');

const displayOf = (id: string | null | undefined): Display | undefined =>
  screen.getAllDisplays().find((display) => String(display.id) === id);

export interface IntendedPlace {
  display: Display;
  /** Null if the capsule is at its usual place at the top edge. */
  placement: CapsulePlacement | null;
}

/** Returns where the capsule belongs. Its place on a disconnected display is kept until that is connected again. */
export function intendedPlace(): IntendedPlace {
  if (capsule.snappedTo) return { display: capsule.snappedTo, placement: null };
  const { positions, displayId, dockDisplayId } = read();
  const floatsOn = displayOf(displayId);
  const placement = floatsOn && positions[String(floatsOn.id)];
  if (placement) return { display: floatsOn, placement };
  return { display: displayOf(dockDisplayId) ?? screen.getPrimaryDisplay(), placement: null };
}

export function keepAtHome(display: Display): void {
  const { positions } = read();
  const primary = display.id === screen.getPrimaryDisplay().id;
  file().set('overlay', {
    positions: without(positions, String(display.id)),
    displayId: null,
    dockDisplayId: primary ? null : String(display.id),
  });
}

export function keepAt(area: Rectangle): void {
  const middle = { x: Math.round(area.x + area.width / 2), y: Math.round(area.y + 4) };
  const display = screen.getDisplayNearestPoint(middle);
  const displayId = String(display.id);
  const stored = read();
  const positions = { ...stored.positions, [displayId]: placementOf(display, area, area) };
  file().set('overlay', { ...stored, positions, displayId });
}

export function forgetPlace(): void {
  const stored = read();
  const positions = stored.displayId ? without(stored.positions, stored.displayId) : stored.positions;
  file().set('overlay', { ...stored, positions, displayId: null });
}

const without = <Value>(record: Record<string, Value>, key: string): Record<string, Value> =>
  Object.fromEntries(Object.entries(record).filter(([other]) => other !== key));
