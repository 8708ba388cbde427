let last: Promise<unknown> = Promise.resolve();
let waiting = 0;

/** Messages leave in the order in which they were said: `send` gets the one before it, to wait for. */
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

/** Undefined when nothing is on its way. */
export const allSent = (): Promise<unknown> | undefined => (waiting > 0 ? last : undefined);
