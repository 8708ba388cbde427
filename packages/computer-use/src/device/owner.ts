import { AsyncLocalStorage } from 'node:async_hooks';
import { surroundings } from '../setup';
import { deviceFile } from './device-file';

/** Of no person: nobody was signed in at the update. */
const NOBODY = 'nobody';

const here = (): string => surroundings().host.getPerson();

/** Whose something is that names nobody: it was stored before each person had their own. */
export const ownerOf = (owner: string | undefined): string => owner ?? deviceFile().get('firstUserId');

/** Whoever is signed in at the update keeps what was stored until then. */
export function nameFirstOwner(): void {
  const first = here() || (surroundings().host.getToken() ? '' : NOBODY);
  deviceFile().set('firstUserId', (known) => known || first);
}

export const isOfPersonHere = (owner?: string): boolean => here() !== '' && ownerOf(owner) === here();

/** What one person has allowed on this computer holds for their agents alone. */
export const ofPersonHere = <Value>(each: Record<string, Value>, before: Value): Value | undefined =>
  each[here()] ?? (isOfPersonHere() ? before : undefined);

/** Changes a record of all people. A file may take the change later, when somebody else is here. */
export function setForPersonHere<Value>(value: Value) {
  const person = here();
  return (all: Record<string, Value>): Record<string, Value> => (person ? { ...all, [person]: value } : all);
}

export function removeOfPersonHere() {
  const person = here();
  return <Value>({ [person]: _gone, ...others }: Record<string, Value>): Record<string, Value> => others;
}

const workingFor = new AsyncLocalStorage<string>();

/** Work for whoever is signed in now. It stays theirs, also when somebody else is here by its end. */
export const forPersonHere = <Result>(work: () => Result): Result => workingFor.run(here(), work);

export const personOfWork = (): string => workingFor.getStore() ?? here();
