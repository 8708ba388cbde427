/*
 * Turns SSH key data into the words that the person reads. Names and labels are looked up or
 * translated from the fields of a key or registration, and nothing is stored between calls.
 */
import type { SshKey, SshProvider, SshRegistration } from '@/lib/api/ssh-keys';
import { translate } from '@/lib/texts/translate';
import './texts';

export const SSH_PROVIDERS: readonly SshProvider[] = ['github', 'gitlab'];
export const SSH_PROVIDER_NAMES: Readonly<Record<SshProvider, string>> = {
  github: 'GitHub',
  gitlab: 'GitLab',
};

const PREFIX = 'SHA256:';

/**
 * Accepts a hash with or without the prefix. A hash of 43 characters becomes the prefix, its first
 * 12 characters, an ellipsis and its last 6. One of up to 22 characters is returned exactly as it
 * was passed.
 */
export function shortFingerprint(fingerprint: string): string {
  const hash = fingerprint.startsWith(PREFIX) ? fingerprint.slice(PREFIX.length) : fingerprint;
  return hash.length > 22 ? `${PREFIX}${hash.slice(0, 12)}…${hash.slice(-6)}` : fingerprint;
}

export function sshRegistrationLabel({ kind, account, repo }: SshRegistration): string {
  if (kind === 'deploy_key') return translate('ssh.regDeploy', { repo: repo ?? '' });
  return account ? translate('ssh.regAccount', { account }) : translate('ssh.regAccountPlain');
}

/** Returns the text that asks before a key is replaced. It names the providers where the old one is registered. */
export function rotateText({ registrations }: SshKey): string {
  // A set, so that two registrations at GitHub name it only once.
  const places = new Set(registrations.map(({ provider }) => SSH_PROVIDER_NAMES[provider]));
  if (places.size === 0) return translate('ssh.rotateText');
  return translate('ssh.rotateTextRegs', { where: [...places].join(translate('ac.and')) });
}
