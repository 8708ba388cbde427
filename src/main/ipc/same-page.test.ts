import { expect, test } from 'vitest';
import { sameFile, sameOrigin } from './same-page';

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

test('drive letters are compared without regard to case', () => {
  expect(sameFile('file:///C:/Bolm/index.html', 'file:///c:/Bolm/index.html')).toBe(true);
  expect(sameFile('file:///D:/Bolm/index.html', 'file:///c:/Bolm/index.html')).toBe(false);
});

test('a development address is compared by origin, not as text', () => {
  expect(sameOrigin('http://localhost:5173/index.html#a', 'http://localhost:5173')).toBe(true);
  expect(sameOrigin('http://localhost:5173.evil.example/', 'http://localhost:5173')).toBe(false);
  expect(sameOrigin('http://localhost:5173@evil.example/', 'http://localhost:5173')).toBe(false);
});
