import { useStore } from '@/store/state';
import { useOrgRole } from '@/ui/org-role';
import { RuntimeAckDialog } from '@/ui/runtime-ack/runtime-ack-dialog';

export interface PendingAck {
  runtime: string;
  retry: () => void;
}

/** Asks the organisation to confirm a runtime, once for all its agents. Then saves the refused change again. */
export function AckQuestion({ pending, onDone }: { pending: PendingAck; onDone: () => void }) {
  const { orgId, role } = useOrgRole();
  const name = useStore(({ orgs }) => orgs.find((org) => org.id === orgId)?.name);
  if (!orgId) return null;
  return (
    <RuntimeAckDialog
      orgId={orgId}
      orgName={name}
      role={role}
      runtime={pending.runtime}
      mode="save"
      onClose={onDone}
      onAcknowledged={() => {
        onDone();
        pending.retry();
      }}
    />
  );
}
