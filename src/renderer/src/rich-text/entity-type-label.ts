import { translate } from '@/lib/texts/translate';
import { entityType } from '@/rules/entity-types';
import './texts';

/** The kind of a personal detail in words; the service names it by its type or by its code. */
export const entityTypeLabel = (value: string | null | undefined): string =>
  value ? translate(`privacy.type.${entityType(value)}`) : '';
