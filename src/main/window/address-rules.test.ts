import { expect, test } from 'vitest';
import { isPreviewAddress } from './address-rules';

test('only HTTPS addresses on a sub-domain count as previews', () => {
  const domains = ['preview.example'];
  expect(isPreviewAddress('https://A7.Preview.example/x', domains)).toBe(true);
  for (const other of [
    'https://preview.example',
    'https://evilpreview.example',
    'http://a.preview.example',
  ]) {
    expect(isPreviewAddress(other, domains)).toBe(false);
  }
});
