/*
 * Puts four rarely needed privacy lists behind one disclosure: terms, keys, exceptions and masks.
 * The terms come from the parent, the exceptions are loaded here, and the other data is left to
 * the child components.
 */
import { Disclosure } from 'bolm-ui/disclosure';
import { translate } from '@/lib/texts/translate';
import { PseudoKeysList } from './keys/keys-list';
import { FieldMasksEditor } from './masks/field-masks-editor';
import { PrivacyHint, PrivacySectionHead } from './section-head';
import { PseudoExceptionsList } from './terms/exceptions-list';
import { PrivacyTermsList } from './terms/terms-list';
import type { CustomTerms } from './terms/use-custom-terms';
import { usePseudoExceptions } from './terms/use-exceptions';
import './words.css';

interface PrivacyAdvancedSectionProps {
  orgId: string;
  canAdmin: boolean;
  /**
   * Only adds a hint that the terms have no effect at present, and only if there are some. The
   * lists stay usable.
   */
  isOff: boolean;
  terms: CustomTerms;
}

/** Shows lists that few people need. Once opened, they stay mounted and keep unsaved changes. */
export function PrivacyAdvancedSection(props: PrivacyAdvancedSectionProps) {
  const { orgId, canAdmin, isOff, terms } = props;
  // Loaded at this level because the keys list and the exceptions list both work with it. Sharing
  // one object keeps them and the count in the heading in step. Until `items` is there, the
  // heading gets no count rather than 0.
  const exceptions = usePseudoExceptions(orgId);
  return (
    <Disclosure
      keep
      className="privacy-advanced"
      label={translate('privacy.advanced')}
      end={<span className="privacy-count">{translate('privacy.advancedHint')}</span>}
    >
      <PrivacySectionHead
        title={translate('privacy.terms')}
        count={terms.items?.length}
        intro={translate('privacy.termsIntro')}
      />
      {isOff && Boolean(terms.items?.length) && (
        <PrivacyHint>{translate('privacy.termsInactive')}</PrivacyHint>
      )}
      <PrivacyTermsList orgId={orgId} canAdmin={canAdmin} terms={terms} />

      <PrivacySectionHead title={translate('privacy.keys')} intro={translate('privacy.keysIntro')} />
      <PseudoKeysList orgId={orgId} canAdmin={canAdmin} exceptions={exceptions} />

      <PrivacySectionHead
        title={translate('privacy.exceptions')}
        count={exceptions.items?.length}
        intro={translate('privacy.exceptionsIntro')}
      />
      <PseudoExceptionsList orgId={orgId} exceptions={exceptions} />

      <PrivacySectionHead title={translate('privacy.masks')} intro={translate('privacy.masksIntro')} />
      <FieldMasksEditor orgId={orgId} canAdmin={canAdmin} />
    </Disclosure>
  );
}
