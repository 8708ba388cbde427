export const ChannelMembersPanel = ({ channelId }: { channelId: string }) => <p>{channelId}</p>;
