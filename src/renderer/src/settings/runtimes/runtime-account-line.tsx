import { translate } from '@/lib/texts/translate';

interface RuntimeAccountLineProps {
  email?: string | null;
  plan?: string | null;
  /** The number of agents that use this runtime. */
  agents: number;
}

/** Shows whose account is connected, and how many agents depend on it. */
export function RuntimeAccountLine({ email, plan, agents }: RuntimeAccountLineProps) {
  const used = agents > 0 && translate('rt.agentsN', { n: agents });
  if (!email && !used) return null;
  return (
    <p className="rt-line">
      {email && (
        <>
          {translate('rt.signedIn')} <b>{email}</b>
          {plan && ` · ${plan}`}
        </>
      )}
      {email && used && ' · '}
      {used}
    </p>
  );
}
