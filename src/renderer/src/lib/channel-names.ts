/** Every organisation has a general channel, and so has the personal context. It has one of these names. */
const GENERAL_CHANNEL_NAMES = new Set(['general', 'allgemein']);

export const isGeneralChannelName = (name: string | null | undefined): boolean =>
  GENERAL_CHANNEL_NAMES.has(name?.toLowerCase() ?? '');
