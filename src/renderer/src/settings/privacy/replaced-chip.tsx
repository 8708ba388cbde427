import { PseudonymChip, type PseudonymMode, pseudonymChipLabels } from 'bolm-ui/privacy/pseudonym-chip';
import { useState } from 'react';
import { currentLang } from '@/lib/texts/translate';

interface ReplacedChipProps {
  original: string;
  placeholder: string;
  type: string;
  typeLabel: string;
  animate?: boolean;
}

/** Shows a personal detail as the AI model reads it. The person can reveal the original. */
export function ReplacedChip(props: ReplacedChipProps) {
  const [mode, setMode] = useState<PseudonymMode>('placeholder');
  return (
    <PseudonymChip {...props} mode={mode} onMode={setMode} labels={pseudonymChipLabels[currentLang()]} />
  );
}
