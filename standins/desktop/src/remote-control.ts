import { app } from './app';
import { control } from './control';
import { wire } from './wire';

interface Call {
  standin: number;
  name: keyof typeof control;
  args: string;
}

/** Lets the parent process, usually a test, call the control object. */
export function answerRemoteControl(): void {
  if (!process.send) return;
  process.on('message', async (message) => {
    const call = message as Call;
    if (typeof call?.standin !== 'number') return;
    let answer: object;
    try {
      const act = control[call.name] as (...args: unknown[]) => unknown;
      answer = { value: await act(...(wire.decode(call.args) as unknown[])) };
    } catch (error) {
      answer = { error };
    }
    process.send?.({ standin: call.standin, answer: wire.encode(answer) });
  });
  // The parent process has ended, so nothing else would end this one.
  process.on('disconnect', () => app.exit(0));
}
