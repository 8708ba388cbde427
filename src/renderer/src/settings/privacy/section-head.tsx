/*
 * Thin wrappers that give the privacy sections a shared heading, with the title as its content and
 * the intro as its subline, and a shared notice for hints.
 */
import { Notice } from 'bolm-ui/notice';
import type { ReactNode } from 'react';
import { SettingsGroupHead } from '@/ui/settings-rows';

interface PrivacySectionHeadProps {
  title: string;
  intro?: string;
  count?: number;
  end?: ReactNode;
}

export const PrivacySectionHead = ({ title, intro, count, end }: PrivacySectionHeadProps) => (
  <SettingsGroupHead sub={intro} count={count} end={end}>
    {title}
  </SettingsGroupHead>
);

export const PrivacyHint = ({ children }: { children: ReactNode }) => <Notice>{children}</Notice>;
