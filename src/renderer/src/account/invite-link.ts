/** Returns the token of an invitation link such as `zavi-bolm://invite?token=…`, or null for any other link. */
export function parseInviteLink(link: string): string | null {
  const query = /^zavi-bolm:\/\/invite\/?\?(.*)$/is.exec(link.trim())?.[1];
  return (query && new URLSearchParams(query).get('token')?.trim()) || null;
}
