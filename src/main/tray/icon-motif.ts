export type IconMotif = 'halloween' | 'standard';

/** Halloween runs from 24 October to 1 November, by the local calendar. */
export function iconMotif(date: Date): IconMotif {
  const day = (date.getMonth() + 1) * 100 + date.getDate();
  return day >= 1024 && day <= 1101 ? 'halloween' : 'standard';
}
