/*
 * Offers the kinds of mascot in a segmented control and passes the value and the callback straight
 * through to it.
 */
import type { CritterKind } from 'bolm-ui/critter/look';
import { translate } from '@/lib/texts/translate';
import { SegmentedControl } from '@/ui/segmented-control';
import { KIND_NAMES } from './kind-names';

/**
 * The order of the keys in the table is also the order on screen: cat, devil, bunny.
 */
const KINDS = Object.keys(KIND_NAMES) as CritterKind[];

interface KindChoiceProps {
  value: CritterKind;
  onChange: (kind: CritterKind) => void;
}

export const KindChoice = (props: KindChoiceProps) => (
  <SegmentedControl
    {...props}
    fill
    label={translate('wizard.look.kind')}
    options={KINDS.map((value) => ({ value, label: translate(KIND_NAMES[value]) }))}
  />
);
