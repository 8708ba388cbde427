import { AsyncLocalStorage } from 'node:async_hooks';
import { dependencies } from '../setup';
import { deviceFile } from './device-file';

/**
 * Stands for the person who was signed in at the update that gave each person their own settings. They keep the older,
 * shared ones, even while the service hasn't sent their id yet.
 */
const FIRST = 'first';
/** Owns the data that all people shared in older versions, if nobody was signed in when each person got their own. */
export const NOBODY = 'nobody';

/** Returns the key for the person's data: their id or `FIRST`. Empty if nobody is signed in or the id is unknown. */
export function currentOwner(): string {
  const id = dependencies().host.getPerson();
  return id === deviceFile().get('firstUserId') ? FIRST : id;
}

export function nameFirstOwner(): void {
  const { getPerson, getToken } = dependencies().host;
  const first = getPerson() || (getToken() ? '' : NOBODY);
  deviceFile().set('firstUserId', (known) => known || first);
}

/** Returns the owner of stored data. Data without an owner is from older versions, in which all people shared it. */
export const ownerOf = (owner: string | undefined): string =>
  owner ?? (deviceFile().get('firstUserId') === NOBODY ? NOBODY : FIRST);

export const isCurrentOwner = (owner?: string): boolean =>
  currentOwner() !== '' && ownerOf(owner) === currentOwner();

/** Returns the current person's value. `before`, shared by all people in older versions, counts only for its owner. */
export const valueOfCurrentOwner = <Value>(each: Record<string, Value>, before: Value): Value | undefined =>
  each[currentOwner()] ?? (isCurrentOwner() ? before : undefined);

/** Returns a change that sets the current person's value, even if it is applied after they have signed out. */
export function setForCurrentOwner<Value>(value: Value) {
  const person = currentOwner();
  return (all: Record<string, Value>): Record<string, Value> => (person ? { ...all, [person]: value } : all);
}

export function removeForCurrentOwner() {
  const person = currentOwner();
  return <Value>({ [person]: _gone, ...others }: Record<string, Value>): Record<string, Value> => others;
}

const workingFor = new AsyncLocalStorage<string>();

/** Runs work for the current person. It stays theirs even if someone else signs in before it ends. */
export const runForCurrentOwner = <Result>(work: () => Result): Result =>
  workingFor.run(currentOwner(), work);

export const ownerOfWork = (): string => workingFor.getStore() ?? currentOwner();
