import { expect, test } from 'vitest';
import { isPreviewAddress } from './address-rules';
import { isCallPage } from './call-page';

const page = 'file:///opt/bolm/My%20App/index.html';

test('the call page lies beside the main page', () => {
  expect(isCallPage('file:///opt/bolm/My%20App/call.html#x', page)).toBe(true);
  expect(isCallPage('file:///opt/call.html', page)).toBe(false);
});

test('previews live on sub-domains, over https', () => {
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
