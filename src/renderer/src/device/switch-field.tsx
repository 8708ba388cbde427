import { Switch } from 'bolm-ui/switch';
import type { ReactNode } from 'react';
import { SettingsField } from '@/ui/settings-rows';

interface SwitchFieldProps {
  title: string;
  sub?: ReactNode;
  /** The accessible name, if the title isn't clear on its own. */
  label?: string;
  on: boolean;
  onChange: (on: boolean) => void;
  disabled?: boolean;
  id?: string;
}

export const SwitchField = ({ title, sub, label = title, ...control }: SwitchFieldProps) => (
  <SettingsField title={title} sub={sub}>
    <Switch label={label} {...control} />
  </SettingsField>
);
