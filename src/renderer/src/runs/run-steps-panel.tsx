export const RunStepsPanel = ({ runId }: { runId: string }) => <p>{runId}</p>;
