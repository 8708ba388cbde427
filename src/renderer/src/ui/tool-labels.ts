/*
 * Builds the label objects for tables, charts and error boxes by translating a fixed list of
 * names, each under the key `tool.name`, when the function is called.
 */
import { type TextKey, translate } from '@/lib/texts/translate';

/**
 * Takes the part after `Tool.` from the matching text keys, so a name without a text doesn't
 * compile. `extends infer Key` makes TypeScript check the union one key at a time.
 */
type LabelOf<Tool extends string> = TextKey extends infer Key
  ? Key extends `${Tool}.${infer Label}`
    ? Label
    : never
  : never;

const labels = <Tool extends string, Label extends LabelOf<Tool>>(tool: Tool, names: readonly Label[]) =>
  Object.fromEntries(names.map((name) => [name, translate(`${tool}.${name}` as TextKey)])) as Record<
    Label,
    string
  >;

/** Returns the labels for the UI kit's tables. A function, so that the labels follow the current language. */
export const tableLabels = () =>
  labels('table', [
    'expand',
    'title',
    'size',
    'size1',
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
