import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll } from 'vitest';

// Each test file has a machine of its own; nothing reaches the person's folders.
const home = mkdtempSync(join(tmpdir(), 'bolm-test-'));
process.env.BOLM_STANDIN_HOME = home;
afterAll(() => rmSync(home, { recursive: true, force: true, maxRetries: 5 }));
