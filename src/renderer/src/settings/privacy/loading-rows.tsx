import { Skeleton } from 'bolm-ui/skeleton';
import { SettingsCard, SettingsLine } from '@/ui/settings-rows';

export const LoadingRows = ({ count }: { count: number }) => (
  <SettingsCard>
    {Array.from({ length: count }, (_, i) => (
      <SettingsLine key={i} title={<Skeleton w={140} h={12} />} end={<Skeleton w={64} h={16} />} />
    ))}
  </SettingsCard>
);
