import { join } from 'node:path';
import { DIST_DIR } from '../window/page-address';

/** Pictures that come with the application, beside the compiled code. */
export const resourcePath = (name: string): string => join(DIST_DIR, '../resources', name);
