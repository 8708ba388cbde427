/*
 * Checks which addresses count as the call page of a given opener, and how requested window
 * features become a size and an optional background.
 */
import { expect, test } from 'vitest';
import { isCallPage, parseCallFeatures } from './call-window';

const page = 'file:///opt/bolm/My%20App/index.html';

test.each([
  ['file:///opt/bolm/My%20App/call.html#x', page, true],
  ['http://localhost:5173/call.html', 'http://localhost:5173/', true],
  ['file:///opt/call.html', page, false],
  ['file:///opt/bolm/My%20App/stage.html', page, false],
  ['https://localhost/call.html', 'https://localhost/', false],
  ['call.html', page, false],
])('only call.html in the folder of the main page is the call page: %s', (address, opener, allowed) => {
  expect(isCallPage(address, opener)).toBe(allowed);
});

// 2000 is cut to 1200 and 100 raised to 520. Infinity counts as no wish, so the default of 680
// applies, and the invalid colour is left out.
test.each([
  ['', { width: 420, height: 680 }],
  ['width=2000,height=100,bg=xyz', { width: 1200, height: 520 }],
  ['Width = 399.6, height=Infinity, bg=0B0d10', { width: 400, height: 680, background: '#0B0d10' }],
])('the call window gets the requested size, within limits: %j', (features, size) => {
  expect(parseCallFeatures(features)).toEqual(size);
});
