import type { SessionPhase } from '@/store/types';

const load = () => import('@/settings/previews/preview-link');

/** The module that opens links to previews. Loaded with the first link, because few people ever open one. */
let links: ReturnType<typeof load> | undefined;

export async function followPreviewLink(text: string): Promise<void> {
  links ??= load();
  const { openPreviewLink, parsePreviewLink } = await links;
  const link = parsePreviewLink(text);
  if (link) await openPreviewLink(link);
}

/** After the sign-in, opens a link that arrived before it. */
export const flushPreviewLinks = (phase: SessionPhase): void =>
  void links?.then(({ flushPreviewLink }) => flushPreviewLink(phase));
