import { translate } from '@/lib/texts/translate';
import { entityType } from '@/rules/entity-types';
import './texts';

/** Returns the name of a kind of personal detail. The service sends either its type or its code. */
export const entityTypeLabel = (value: string | null | undefined): string =>
  value ? translate(`privacy.type.${entityType(value)}`) : '';
