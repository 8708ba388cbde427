/*
 * Draws an example sentence twice: once with its real values, and once with a chip in place of
 * each value whose category is replaced. The translated sentence is split at its placeholders,
 * whose names lead to the entries of `HERO_TOKENS` that both rows share. `replaces` decides about
 * each value, while `enabled` only affects the status chip and the wording of the note.
 */
import { StatusChip } from 'bolm-ui/badge';
import { IconButton } from 'bolm-ui/icon-button';
import { useState } from 'react';
import type { PrivacyCategory } from '@/lib/api/privacy-settings';
import { type TextKey, translate } from '@/lib/texts/translate';
import { SettingsNote } from '@/ui/settings-rows';
import { ReplacedChip } from './replaced-chip';

interface HeroToken {
  value: TextKey;
  type: PrivacyCategory;
  typeLabel: TextKey;
  placeholder: string;
}

/**
 * The keys must match the names in the pattern that splits the sentence, because the lookups
 * assert that an entry exists.
 */
const HERO_TOKENS: Record<string, HeroToken> = {
  name: { value: 'privacy.hero.name', type: 'PER', typeLabel: 'privacy.type.PER', placeholder: 'PER_k3x9' },
  mail: {
    value: 'privacy.hero.mail',
    type: 'EML',
    typeLabel: 'privacy.type.EMAIL',
    placeholder: 'EML_q2w8',
  },
  iban: {
    value: 'privacy.hero.iban',
    type: 'IBN',
    typeLabel: 'privacy.type.IBAN',
    placeholder: 'IBN_5tz1',
  },
};

function HeroChip({ token }: { token: string }) {
  const { value, typeLabel, ...chip } = HERO_TOKENS[token]!;
  return <ReplacedChip {...chip} original={translate(value)} typeLabel={translate(typeLabel)} animate />;
}

interface PrivacyHeroExampleProps {
  enabled: boolean;
  replaces: (kind: PrivacyCategory) => boolean;
}

/** Shows a sentence as the person writes it, and as the AI model reads it. */
export function PrivacyHeroExample({ enabled, replaces }: PrivacyHeroExampleProps) {
  // Used as the key of the second paragraph, so a new number makes React mount its chips again.
  const [round, setRound] = useState(0);
  const sentence = translate('privacy.hero.text').split(/\{(name|mail|iban)\}/);
  // One replaced category is enough. With none, both rows show the same text and a note explains
  // why.
  const on = Object.values(HERO_TOKENS).some(({ type }) => replaces(type));
  // A number broken across two lines would look like two numbers.
  const real = (token: string) => translate(HERO_TOKENS[token]!.value).replaceAll(' ', '\u00a0');
  const plain = sentence.map((part, at) => (at % 2 ? real(part) : part)).join('');
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset is for controls
    <div className="privacy-hero" role="group" aria-label={translate('privacy.hero.label')}>
      <div className="privacy-hero-row">
        <span className="privacy-hero-who">{translate('privacy.hero.you')}</span>
        <p>{plain}</p>
      </div>
      <div className="privacy-hero-row" data-off={!on || undefined}>
        <span className="privacy-hero-who">
          {translate('privacy.hero.model')}
          {!enabled && <StatusChip>{translate('privacy.hero.off')}</StatusChip>}
        </span>
        {on ? (
          <p key={round}>
            {sentence.map((part, at) => {
              if (at % 2 === 0) return part;
              return replaces(HERO_TOKENS[part]!.type) ? <HeroChip key={at} token={part} /> : real(part);
            })}
          </p>
        ) : (
          <p>{plain}</p>
        )}
        {on && (
          <IconButton
            size="sm"
            icon="refresh"
            label={translate('privacy.hero.replay')}
            onClick={() => setRound(round + 1)}
          />
        )}
      </div>
      {!on && (
        <SettingsNote>{translate(enabled ? 'privacy.hero.undetected' : 'privacy.hero.offNote')}</SettingsNote>
      )}
    </div>
  );
}
