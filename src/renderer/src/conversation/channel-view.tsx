export const ChannelView = ({ channelId }: { channelId: string }) => <main>{channelId}</main>;
