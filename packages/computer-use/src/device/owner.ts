import { AsyncLocalStorage } from 'node:async_hooks';
import { surroundings } from '../setup';
import { deviceFile } from './device-file';

/** Whoever was signed in at the update keeps what was stored until then, also before the service says who they are. */
const FIRST = 'first';
/** Of no person: nobody was signed in at the update. */
export const NOBODY = 'nobody';

/** Whose agents work here; empty until the service has said who has signed in, and while nobody is. */
export function personHere(): string {
  const id = surroundings().host.getPerson();
  return id === deviceFile().get('firstUserId') ? FIRST : id;
}

export function nameFirstOwner(): void {
  const { getPerson, getToken } = surroundings().host;
  const first = getPerson() || (getToken() ? '' : NOBODY);
  deviceFile().set('firstUserId', (known) => known || first);
}

/** Whose something is that names nobody: it was stored before each person had their own. */
export const ownerOf = (owner: string | undefined): string =>
  owner ?? (deviceFile().get('firstUserId') === NOBODY ? NOBODY : FIRST);

export const isOfPersonHere = (owner?: string): boolean =>
  personHere() !== '' && ownerOf(owner) === personHere();

/** What one person has allowed on this computer holds for their agents alone. */
export const ofPersonHere = <Value>(each: Record<string, Value>, before: Value): Value | undefined =>
  each[personHere()] ?? (isOfPersonHere() ? before : undefined);

/** Changes a record of all people. A file may take the change later, when somebody else is here. */
export function setForPersonHere<Value>(value: Value) {
  const person = personHere();
  return (all: Record<string, Value>): Record<string, Value> => (person ? { ...all, [person]: value } : all);
}

export function removeOfPersonHere() {
  const person = personHere();
  return <Value>({ [person]: _gone, ...others }: Record<string, Value>): Record<string, Value> => others;
}

const workingFor = new AsyncLocalStorage<string>();

/** Work for whoever is signed in now. It stays theirs, also when somebody else is here by its end. */
export const forPersonHere = <Result>(work: () => Result): Result => workingFor.run(personHere(), work);

export const personOfWork = (): string => workingFor.getStore() ?? personHere();
