/** The possible names of the general channel, which every organisation and the personal context has. */
const GENERAL_CHANNEL_NAMES = new Set(['general', 'allgemein']);

export const isGeneralChannelName = (name: string | null | undefined): boolean =>
  GENERAL_CHANNEL_NAMES.has(name?.toLowerCase() ?? '');
