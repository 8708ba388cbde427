/** The only frame name under which the main page may open a window. */
export const CALL_FRAME = 'zavi-voice-call';

/** Whether an address is the call page that lies beside its opener; query and fragment are free. */
export function isCallPage(address: string, opener: string): boolean {
  const [page, from] = [URL.parse(address), URL.parse(opener)];
  if (!page || !from || !['file:', 'http:'].includes(page.protocol)) return false;
  const folder = from.pathname.slice(0, from.pathname.lastIndexOf('/') + 1);
  return page.protocol === from.protocol && page.host === from.host && page.pathname === `${folder}call.html`;
}
