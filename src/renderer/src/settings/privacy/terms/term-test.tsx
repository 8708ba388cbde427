/*
 * Lets a person try out a term before it is saved, by showing a sentence with each found
 * occurrence replaced by a chip. The sentence is cut at the spans from `findTermSpans`, and the
 * text between them is kept as it is. Nothing is sent from here, which is why the placeholder
 * shows only the form of a key.
 */
import { TextArea } from 'bolm-ui/text-field';
import { useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { entityTypeLabel } from '@/rich-text/entity-type-label';
import { ENTITY_CODES, type EntityType } from '@/rules/entity-types';
import { ReplacedChip } from '../replaced-chip';
import { findTermSpans } from '../vocabulary';

/** Returns the form of a term's placeholder. Its code is known, but the service chooses the rest. */
export const keyShape = (type: EntityType): string => `${ENTITY_CODES[type]}_····`;

/** Shows a sentence as the AI model reads it once the term is replaced. */
export function TermTest({ term, type }: { term: string; type: EntityType }) {
  const [typed, setTyped] = useState('');
  // Until something other than spaces is typed, a sample sentence containing the term stands in.
  // Typed text is used untrimmed, so the spans fit exactly what is displayed.
  const sentence = typed.trim() ? typed : translate('privacy.termTestSample', { term });
  const spans = findTermSpans(sentence, term, keyShape(type));
  // Marks the end of the text already output, so the spans must be in ascending order and must not
  // overlap. In 'Hi Otter!' the term spans 3 to 8: the piece holds 'Hi ' and the chip, `at`
  // becomes 8, and the remaining '!' is added after the pieces.
  let at = 0;
  const pieces = spans.map(({ start, end, original, placeholder }) => {
    const before = sentence.slice(at, start);
    at = end;
    return (
      <span key={start}>
        {before}
        <ReplacedChip
          original={original}
          placeholder={placeholder}
          type={type}
          typeLabel={entityTypeLabel(type)}
        />
      </span>
    );
  });
  return (
    <>
      <TextArea
        label={translate('privacy.termTest')}
        placeholder={translate('privacy.termTestPlaceholder')}
        rows={2}
        value={typed}
        onChange={(event) => setTyped(event.target.value)}
      />
      <div className="privacy-result" aria-live="polite">
        <span className="privacy-hero-who">{translate('privacy.hero.model')}</span>
        {term ? (
          <p>
            {pieces}
            {sentence.slice(at)}
          </p>
        ) : (
          <p className="privacy-quiet">{translate('privacy.termTestEmpty')}</p>
        )}
        {term && spans.length === 0 && <p className="privacy-quiet">{translate('privacy.termTestNone')}</p>}
      </div>
    </>
  );
}
