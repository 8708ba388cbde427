import { Skeleton } from 'bolm-ui/skeleton';
import { SectionError } from '@/ui/section-states';
import { SettingsCard, SettingsLine } from '@/ui/settings-rows';

interface LoadingRowsProps {
  count: number;
  /** Why there is no list: an empty one would say that nothing is kept. */
  error: unknown;
  onRetry: () => void;
}

/** In the place of a list that isn't there yet. */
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
