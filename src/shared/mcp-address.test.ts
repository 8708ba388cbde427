/*
 * Checks how typed or pasted text is sorted into local addresses, remote addresses, configurations
 * and refusals. The table covers single inputs to detectInput, and the tests after it cover pasted
 * JSON and the helpers for addresses.
 */
import { expect, test } from 'vitest';
import { detectInput, shortAddress, urlKind } from './mcp-address';

test.each([
  [' ', { kind: 'empty' }],
  ['localhost:3845/mcp', { kind: 'url', url: 'http://localhost:3845/mcp' }],
  ['LOCALHOST:3845/mcp', { kind: 'url', url: 'http://LOCALHOST:3845/mcp' }],
  ['192.168.0.7:8000/sse', { kind: 'url', url: 'http://192.168.0.7:8000/sse' }],
  ['172.15.0.1:80', { kind: 'invalid', reason: 'bad_url' }],
  ['nas.local:80', { kind: 'url', url: 'http://nas.local:80' }],
  ['https://[::1]/mcp', { kind: 'url', url: 'https://[::1]/mcp' }],
  ['https://example.com/mcp', { kind: 'remote', url: 'https://example.com/mcp' }],
  ['http://example.com/mcp', { kind: 'invalid', reason: 'http_public' }],
  // Looks local, but isn't.
  ['https://localhost.example.com/mcp', { kind: 'remote', url: 'https://localhost.example.com/mcp' }],
  ['ftp://localhost', { kind: 'invalid', reason: 'bad_url' }],
  ['example.com/mcp', { kind: 'invalid', reason: 'bad_url' }],
  ['npx -y some-server', { kind: 'invalid', reason: 'command' }],
  ['{nonsense', { kind: 'invalid', reason: 'bad_json' }],
  ['{"mcpServers":{}}', { kind: 'invalid', reason: 'no_servers' }],
  ['{"mcpServers":{"a":{"command":"npx"}}}', { kind: 'invalid', reason: 'command' }],
])('%j is recognised as %j', (typed, found) => expect(detectInput(typed)).toEqual(found));

test('a pasted configuration yields only the servers with a usable address', () => {
  const paste = (value: unknown) => detectInput(JSON.stringify(value));
  const servers = {
    one: {
      url: 'http://localhost:1/mcp',
      headers: { Authorization: 'Bearer x', 'bad name': 'y', N: 5, gone: null },
    },
    two: { serverUrl: 'https://example.com/mcp' },
    plain: { url: 'http://example.com/mcp' },
    program: { command: 'npx' },
  };
  // The number 5 becomes text, while a name with a space or a null value makes a header unusable.
  // `plain` is dropped as public http, and `program` because it has no address.
  const entries = [
    {
      name: 'one',
      kind: 'url',
      url: 'http://localhost:1/mcp',
      headers: { Authorization: 'Bearer x', N: '5' },
      unusable: ['bad name', 'gone'],
    },
    { name: 'two', kind: 'remote', url: 'https://example.com/mcp' },
  ];
  for (const given of [{ mcpServers: servers }, { servers }, servers]) {
    expect(paste(given)).toEqual({ kind: 'json', entries });
  }
  // An address at the top level makes the whole object a single server, so the map beside it isn't
  // read.
  expect(paste({ name: 'solo', url: 'http://localhost:2', mcpServers: servers })).toEqual({
    kind: 'json',
    entries: [{ name: 'solo', kind: 'url', url: 'http://localhost:2' }],
  });
});

test('an address is shortened to host and port, and anything else stays as it is', () => {
  expect([shortAddress('http://localhost:3845/mcp'), shortAddress('nothing')]).toEqual([
    'localhost:3845',
    'nothing',
  ]);
  // This parses as a URL, but its scheme is neither http nor https.
  expect(urlKind('mailto:a@b.c')).toBeNull();
});
