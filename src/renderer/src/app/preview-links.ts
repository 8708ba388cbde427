import type { SessionPhase } from '@/store/types';

const load = () => import('@/settings/previews/preview-link');

/** Loaded with the first link: few ever follow one. */
let links: ReturnType<typeof load> | undefined;

export async function followPreviewLink(text: string): Promise<void> {
  links ??= load();
  const { openPreviewLink, parsePreviewLink } = await links;
  const link = parsePreviewLink(text);
  if (link) await openPreviewLink(link);
}

/** A link that came before the sign-in is followed after it. */
export const flushPreviewLinks = (phase: SessionPhase): void =>
  void links?.then(({ flushPreviewLink }) => flushPreviewLink(phase));
