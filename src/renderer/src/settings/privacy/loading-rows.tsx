import { Skeleton } from 'bolm-ui/skeleton';
import { SectionError } from '@/ui/section-states';
import { SettingsCard, SettingsLine } from '@/ui/settings-rows';

interface LoadingRowsProps {
  count: number;
  /** Why the list could not be loaded. An empty list would suggest that nothing is stored. */
  error: unknown;
  onRetry: () => void;
}

/** Shown in place of a list that is loading or could not be loaded. */
export const LoadingRows = ({ count, error, onRetry }: LoadingRowsProps) => (
  <SettingsCard>
    {error === undefined ? (
      Array.from({ length: count }, (_, i) => (
        <SettingsLine key={i} title={<Skeleton w={140} h={12} />} end={<Skeleton w={64} h={16} />} />
      ))
    ) : (
      <SectionError error={error} onRetry={onRetry} />
    )}
  </SettingsCard>
);
