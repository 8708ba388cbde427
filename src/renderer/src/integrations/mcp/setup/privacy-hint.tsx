import { useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { areMcpAnswersReplaced } from '@/privacy/org-flags';
import { useStore } from '@/store/state';
import { useLoad } from '@/ui/use-load';
import './texts';

/** Says whether the server's answers are pseudonymised for the AI. Renders nothing until that is known. */
export function PrivacyHint({ serverId }: { serverId?: string }) {
  const orgId = useStore((state) => state.contextOrgId);
  const [replaced, setReplaced] = useState<boolean | null>(null);
  useLoad(orgId, async (isLatest) => {
    const answer = orgId !== null && (await areMcpAnswersReplaced(orgId, serverId));
    if (isLatest()) setReplaced(answer);
  });
  if (replaced === null) return null;
  return <p className="mcps-hint">{translate(replaced ? 'mcp.privacy' : 'mcp.privacyOff')}</p>;
}
