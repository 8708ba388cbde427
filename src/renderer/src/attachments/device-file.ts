/*
 * Reads an agent's record of a sent file from the loosely typed data of a message and works out
 * its status for the current device. `normalizeDeviceFile` comes first: it refuses a record
 * without its essential texts and corrects or drops the other fields. The remaining functions rely
 * on the result and combine it with what the caller knows about the device and the person.
 */
import { shownFileName } from '@shared/attachment-rules';
import { isRecord, isText } from 'bolm-ui/fields';
import type { AuthorType, MessageMeta } from '@/lib/records/messages';

const DEVICES = ['mac', 'windows', 'linux', 'iphone', 'android', 'web'] as const;
const TARGETS = ['any', 'desktop', 'phone', 'device'] as const;

interface SavedEntry {
  device: (typeof DEVICES)[number];
  /** When the file was saved, as an ISO time. */
  at: string;
  device_name?: string;
  /** Set if the device saved the file without asking the person. */
  via?: 'auto';
}

/** An agent's record of a file that it sent to a device. */
export interface DeviceFileMeta {
  attachment_id: string;
  name: string;
  agent_id: string;
  size: number;
  mime: string;
  target: (typeof TARGETS)[number];
  /**
   * Kept only if `target` is `device`.
   */
  device_name?: string;
  user_id?: string;
  saved: SavedEntry[];
}

/**
 * Returns the matching element of the list, not the input, which gives the result its narrow type.
 * An unknown value gives undefined.
 */
const oneOf = <T extends string>(values: readonly T[], value: unknown) =>
  values.find((each) => each === value);

/**
 * Returns a list of one entry or none, so that `flatMap` leaves out invalid entries without a
 * separate filter.
 */
function savedEntry(value: unknown): SavedEntry[] {
  if (!isRecord(value)) return [];
  const device = oneOf(DEVICES, value.device);
  if (!device || !isText(value.at)) return [];
  const { device_name, via } = value;
  return [
    {
      device,
      at: value.at,
      ...(isText(device_name) && { device_name }),
      ...(via === 'auto' && { via }),
    },
  ];
}

export function normalizeDeviceFile(
  author: AuthorType,
  meta: MessageMeta | null | undefined,
): DeviceFileMeta | null {
  const file = meta?.device_file;
  if (author !== 'agent' || !isRecord(file)) return null;
  const { attachment_id, name, agent_id, size, mime, saved, device_name, user_id } = file;
  // These three have no sensible default, so the record is refused without them.
  if (!isText(attachment_id) || !isText(name) || !isText(agent_id)) return null;
  const target = oneOf(TARGETS, file.target) ?? 'any';
  return {
    attachment_id,
    name: shownFileName(name),
    agent_id,
    size: typeof size === 'number' ? size : 0,
    mime: isText(mime) ? mime : 'application/octet-stream',
    target,
    ...(target === 'device' && isText(device_name) && { device_name }),
    ...(isText(user_id) && { user_id }),
    saved: Array.isArray(saved) ? saved.flatMap(savedEntry) : [],
  };
}

interface DeviceFileView {
  /** The kind of device that this page runs on. */
  here: 'desktop' | 'phone';
  /** Whether the file was sent to the signed-in person. */
  mine: boolean;
  savedHere: boolean;
}

/**
 * `device` counts as a desktop: it matches `here` as `desktop` but not as `phone`.
 */
export const deviceFileMeantFor = ({ target }: DeviceFileMeta, here: DeviceFileView['here']): boolean =>
  target === 'any' || (target === 'device' ? 'desktop' : target) === here;

export function deviceFileStatus(meta: DeviceFileMeta, { here, mine, savedHere }: DeviceFileView) {
  // Compares the ISO times as text, which follows the order in time as long as they share one
  // format and time zone. Of two equal times the first entry stays, and an empty list gives null.
  const last = meta.saved.reduce<SavedEntry | null>(
    (latest, entry) => (!latest || entry.at > latest.at ? entry : latest),
    null,
  );
  // `state` follows this device alone. A file saved elsewhere stays pending here, and `last` tells
  // about the other device.
  return {
    state: savedHere ? ('done' as const) : ('pending' as const),
    actionable: mine,
    meantHere: deviceFileMeantFor(meta, here),
    last,
  };
}
