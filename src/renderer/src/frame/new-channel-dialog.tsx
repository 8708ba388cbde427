export const NewChannelDialog = (_: { onClose: () => void }) => null;
