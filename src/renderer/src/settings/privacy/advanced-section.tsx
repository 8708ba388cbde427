import { Disclosure } from 'bolm-ui/disclosure';
import { translate } from '@/lib/texts/translate';
import { FieldMasksEditor } from './masks/field-masks-editor';
import { PrivacySectionHead } from './section-head';

interface PrivacyAdvancedSectionProps {
  orgId: string;
  canAdmin: boolean;
}

/** Lists that few people need. Once opened they stay, with whatever was changed in them. */
export function PrivacyAdvancedSection({ orgId, canAdmin }: PrivacyAdvancedSectionProps) {
  return (
    <Disclosure
      keep
      className="privacy-advanced"
      label={translate('privacy.advanced')}
      end={<span className="privacy-count">{translate('privacy.advancedHint')}</span>}
    >
      {/* Slots: terms, keys, excluded values. */}
      <PrivacySectionHead title={translate('privacy.masks')} intro={translate('privacy.masksIntro')} />
      <FieldMasksEditor orgId={orgId} canAdmin={canAdmin} />
    </Disclosure>
  );
}
