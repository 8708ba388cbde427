/** Every context has its general channel under one of these names. */
const GENERAL_CHANNEL_NAMES = new Set(['general', 'allgemein']);

export const isGeneralChannelName = (name: string | null | undefined): boolean =>
  GENERAL_CHANNEL_NAMES.has(name?.toLowerCase() ?? '');
