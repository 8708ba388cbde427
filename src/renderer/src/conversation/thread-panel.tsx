export const ThreadPanel = ({ rootId }: { rootId: string }) => <p>{rootId}</p>;
