let last: Promise<unknown> = Promise.resolve();
let waiting = 0;

/** Keeps messages in the order in which they were spoken. `send` must wait for `before`, the previous message. */
export async function sendInOrder(send: (before: Promise<unknown>) => Promise<void>): Promise<void> {
  const sending = send(last);
  last = sending.catch(() => {});
  waiting += 1;
  try {
    await sending;
  } finally {
    waiting -= 1;
  }
}

/** Resolves once all messages have been sent. Returns undefined if there are none. */
export const allSent = (): Promise<unknown> | undefined => (waiting > 0 ? last : undefined);
