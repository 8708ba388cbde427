/*
 * Builds module records for tests through the app's own reader: unconnected `oauth` modules,
 * unless `fields` says otherwise.
 */
import { readModule } from '@/lib/readers/modules';
import type { ModuleRecord } from '@/lib/records/modules';

export const module = (module_name: string, fields: Partial<ModuleRecord> = {}): ModuleRecord =>
  readModule({
    module_name,
    display_name: module_name,
    auth: 'oauth',
    status: 'not_connected',
    connected: false,
    ...fields,
  })!;
