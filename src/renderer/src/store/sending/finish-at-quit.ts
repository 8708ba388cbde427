import { getBridge } from '../state';

const open = new Set<symbol>();

/** The application waits a moment at quit for what is being told to the service. Gives what ends the waiting. */
export function finishAtQuit(): () => void {
  const work = Symbol();
  if (open.size === 0) getBridge()?.tellOpenWork(true);
  open.add(work);
  return () => {
    if (open.delete(work) && open.size === 0) getBridge()?.tellOpenWork(false);
  };
}
