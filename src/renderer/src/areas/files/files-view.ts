/*
 * Remembers whether files are shown as a list or a grid; any stored value but 'grid' counts as
 * 'list'.
 */
import { readStored, writeStored } from '@/lib/page-storage';

export type FilesView = 'list' | 'grid';

const KEY = 'bolm.files.view';

export const storedFilesView = (): FilesView => (readStored(KEY) === 'grid' ? 'grid' : 'list');
export const storeFilesView = (view: FilesView): void => writeStored(KEY, view);
