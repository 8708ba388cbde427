import { translate } from '@/lib/texts/translate';

function labels<K extends string>(prefix: string, names: readonly K[]): Record<K, string> {
  return Object.fromEntries(names.map((name) => [name, translate(`${prefix}.${name}`)])) as Record<K, string>;
}

/** Words that the kit's tools take from the page. Functions, so that they follow the language. */
export const tableLabels = () =>
  labels('table', [
    'expand',
    'title',
    'size',
    'copy',
    'copied',
    'exportCsv',
    'region',
    'showAll',
    'showLess',
  ]);

export const chartLabels = () =>
  labels('chart', [
    'showTable',
    'showChart',
    'export',
    'exportPng',
    'exportSvg',
    'exportCsv',
    'resetZoom',
    'total',
    'keyboardHint',
    'legend',
    'expand',
    'empty',
    'changeVs',
  ]);

export const errorBoxLabels = () => labels('error', ['copy', 'copied', 'copyError', 'expand', 'collapse']);
