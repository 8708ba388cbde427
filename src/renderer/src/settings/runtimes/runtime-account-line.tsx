import { translate } from '@/lib/texts/translate';

interface RuntimeAccountLineProps {
  email?: string | null;
  plan?: string | null;
  /** How many agents run on it. */
  agents: number;
}

/** Whose account it is, and what depends on it. */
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
