/*
 * Defines the props shared by the option sections, which read settings and report changes upwards.
 */
import type { PrivacySettings } from '@/lib/api/privacy-settings';
import type { PrivacyEdit } from '../changes';

export interface PrivacySectionProps {
  /** The settings including unsaved edits. */
  settings: PrivacySettings;
  canEdit: boolean;
  /**
   * Takes a partial edit with just the changed keys.
   */
  onEdit: (edit: PrivacyEdit) => void;
}
