/*
 * Checks that changes survive a lost response, using a real running service and a fetch that fails
 * after the service has done its work. Each entry of the table runs twice: once with only that
 * response lost, once with the following requests failing too, so that the caller has to try
 * again.
 */
import type { RunningService } from 'service-standin/service';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { acceptProposal } from '@/areas/memory/accept-proposal';
import { sendNotPii } from '@/privacy/send-not-pii';
import { mergeBoardCard } from '@/store/board';
import { renameThreadLabel } from '@/store/inbox/labels';
import { removeSentAttachment } from '@/store/sending/attachments';
import { getApi } from '@/store/state';
import { startSignedIn } from '@/store/testing/running-service';

let service: RunningService;
let org: string;
const realFetch = globalThis.fetch;

beforeEach(async () => {
  vi.stubGlobal('window', new EventTarget());
  service = await startSignedIn();
  org = (await getApi()!.listOrgs())[0]!.id;
  getApi()!.setContext(org);
});
afterEach(async () => {
  vi.unstubAllGlobals();
  await service.close();
});

/** Lets the next change reach the service, but drops its response. The given number of requests after it fail too. */
function loseAnswer(andAfter: number): void {
  // Below 0 means that no change has been sent yet; reads before it only lower the number further.
  // With 9, the change sets it to 9 and the next nine requests throw.
  let left = -1;
  vi.stubGlobal('fetch', async (...request: Parameters<typeof fetch>) => {
    if (left < 0 && request[1]?.method !== 'GET') {
      await realFetch(...request);
      left = andAfter;
      throw new TypeError('lost');
    }
    if (left-- > 0) throw new TypeError('offline');
    return realFetch(...request);
  });
}

/**
 * The outer function reads what it needs while the network still works; the inner one makes the
 * change. loseAnswer is called between them, so the preparation can't use up the failure.
 */
const changes: Record<string, () => Promise<() => Promise<unknown>>> = {
  'deleting a file': async () => {
    const message = [...service.state.messageById.values()].find(({ attachments }) => attachments?.length);
    const file = message!.attachments![0]!;
    return () => removeSentAttachment(file.id);
  },
  'accepting a proposal': async () => {
    const proposal = (await getApi()!.listMemories()).find((entry) => entry.proposal_for);
    return () => acceptProposal(proposal!);
  },
  'merging cards': async () => {
    const [one, other] = await getApi()!.listBoard();
    return () => mergeBoardCard(one!.id, other!.id);
  },
  'renaming a label': async () => {
    const [first] = await getApi()!.listLabels();
    return () => renameThreadLabel(first!.label, 'Something new');
  },
  'saying that a value is not personal': async () => () =>
    sendNotPii(org, { term: 'Kranich', type: 'PER', share: false }),
};

test.each(Object.keys(changes))('%s succeeds if only the response was lost', async (name) => {
  const change = await changes[name]!();
  loseAnswer(0);
  await change();
});

test.each(Object.keys(changes))(
  '%s succeeds on the second attempt if the service had already done it',
  async (name) => {
    const change = await changes[name]!();
    // Nine further failures leave the change no way to learn its outcome, so it rejects. The
    // second call repeats it with the same ids.
    loseAnswer(9);
    await expect(change()).rejects.toThrow();
    vi.stubGlobal('fetch', realFetch);
    await change();
  },
);
