import { getBridge } from '../state';

const open = new Set<symbol>();

/** Makes the application wait briefly at quit for an important request. Call the returned function when it ends. */
export function finishAtQuit(): () => void {
  const work = Symbol();
  if (open.size === 0) getBridge()?.tellOpenWork(true);
  open.add(work);
  return () => {
    if (open.delete(work) && open.size === 0) getBridge()?.tellOpenWork(false);
  };
}
