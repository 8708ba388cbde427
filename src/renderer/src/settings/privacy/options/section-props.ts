import type { PrivacySettings } from '@/lib/api/privacy-settings';
import type { PrivacyEdit } from '../changes';

export interface PrivacySectionProps {
  /** As it will be once the unsaved edits are saved. */
  settings: PrivacySettings;
  canEdit: boolean;
  onEdit: (edit: PrivacyEdit) => void;
}
