import { expect, test } from 'vitest';
import { isCallPage } from '../voice/call-page';
import { isPreviewAddress, sameFile, sameOrigin } from './address-rules';

const page = 'file:///opt/bolm/My%20App/index.html';

test.each([
  ['file:///opt/bolm/My App/index.html?x=1#/dm/7', true],
  ['file:///opt/bolm/My%20App/other.html', false],
  ['file:///opt/bolm/My%20App/../../etc/index.html', false],
  ['file://server/opt/bolm/My%20App/index.html', false],
  ['https://opt/bolm/My%20App/index.html', false],
  ['not an address', false],
])('only the page file itself may be opened in the window: %s', (address, allowed) => {
  expect(sameFile(address, page)).toBe(allowed);
});

test('a development address is compared by origin, not as text', () => {
  expect(sameOrigin('http://localhost:5173/index.html#a', 'http://localhost:5173')).toBe(true);
  expect(sameOrigin('http://localhost:5173.evil.example/', 'http://localhost:5173')).toBe(false);
  expect(sameOrigin('http://localhost:5173@evil.example/', 'http://localhost:5173')).toBe(false);
});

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
