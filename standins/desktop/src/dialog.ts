import { EventEmitter } from 'node:events';
import type { Electron } from './face';

type Kind = 'message' | 'open' | 'save' | 'error';

export interface OpenDialog {
  kind: Kind;
  options: Record<string, unknown>;
  /** Takes a button's index for messages, or paths for file pickers. Without a choice, the dialog is cancelled. */
  answer(choice?: number | string | string[] | { response: number; checkboxChecked: boolean }): void;
}

/** Dialogs that are waiting for an answer, oldest first. */
export const openDialogs: OpenDialog[] = [];
/** Emits `open` and `close` with the dialog. */
export const dialogEvents = new EventEmitter();

type Choice = Parameters<OpenDialog['answer']>[0];

function ask(kind: Kind, options: object): Promise<Choice> {
  return new Promise((done) => {
    const open: OpenDialog = {
      kind,
      options: { ...options },
      answer(choice) {
        const at = openDialogs.indexOf(open);
        if (at < 0) return;
        openDialogs.splice(at, 1);
        dialogEvents.emit('close', open);
        done(choice);
      },
    };
    openDialogs.push(open);
    // With this signal, the application can close the dialog itself.
    const { signal } = open.options;
    if (signal instanceof AbortSignal) signal.addEventListener('abort', () => open.answer());
    dialogEvents.emit('open', open);
  });
}

/** Returns a dialog's options. They are the last argument, after the optional parent window. */
const optionsOf = <Options extends object>(args: unknown[]) => (args[1] ?? args[0] ?? {}) as Options;

async function showMessageBox(...args: unknown[]): Promise<Electron.MessageBoxReturnValue> {
  const options = optionsOf<Electron.MessageBoxOptions>(args);
  const choice = await ask('message', options);
  if (typeof choice === 'object' && !Array.isArray(choice)) return choice;
  const response = typeof choice === 'number' ? choice : (options.cancelId ?? 0);
  return { response, checkboxChecked: options.checkboxChecked ?? false };
}

async function showOpenDialog(...args: unknown[]): Promise<Electron.OpenDialogReturnValue> {
  const choice = await ask('open', optionsOf(args));
  const filePaths = typeof choice === 'string' ? [choice] : Array.isArray(choice) ? choice : [];
  return { canceled: filePaths.length === 0, filePaths };
}

async function showSaveDialog(...args: unknown[]): Promise<Electron.SaveDialogReturnValue> {
  const choice = await ask('save', optionsOf(args));
  const filePath = typeof choice === 'string' ? choice : '';
  return { canceled: filePath === '', filePath };
}

export const dialog = {
  showMessageBox,
  showOpenDialog,
  showSaveDialog,
  /** Chooses the cancel button, because a synchronous call can't wait for an answer. */
  showMessageBoxSync: (...args: unknown[]) => optionsOf<Electron.MessageBoxSyncOptions>(args).cancelId ?? 0,
  showErrorBox: (title: string, content: string) => {
    console.error(`${title}: ${content}`);
    void ask('error', { title, content });
  },
};
