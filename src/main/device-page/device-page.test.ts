/*
 * Keeps the list of checked helpers equal to the programs that the installer builds.
 */
import { basename } from 'node:path';
import { expect, test } from 'vitest';
import { nativePrograms } from '../../../scripts/installer/config';
import { HELPERS } from './device-page';

test.each(['darwin', 'win32'] as const)(
  'on %s, the device page checks all native programs that are built',
  (system) => {
    const built = nativePrograms(system, process.cwd()).map((name) => basename(name, '.exe'));
    // Sorts a copy, because `sort` would reorder the shared list.
    expect(built.sort()).toEqual([...HELPERS[system]!].sort());
  },
);
