import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll } from 'vitest';

// Each test file has its own home folder, so that tests never touch the real one.
const home = mkdtempSync(join(tmpdir(), 'bolm-test-'));
process.env.BOLM_STANDIN_HOME = home;
afterAll(() => rmSync(home, { recursive: true, force: true, maxRetries: 5 }));
