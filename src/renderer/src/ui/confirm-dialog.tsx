/*
 * Wraps the kit's confirmation dialog, adding a translated cancel label unless the caller gives
 * one, and a label for typing a name if `typeName` is set.
 */
import {
  ConfirmDialog as KitConfirmDialog,
  type ConfirmDialogProps as KitConfirmDialogProps,
} from 'bolm-ui/confirm-dialog';
import { translate } from '@/lib/texts/translate';

type ConfirmDialogProps = Omit<KitConfirmDialogProps, 'open' | 'typeLabel'>;

export function ConfirmDialog(props: ConfirmDialogProps) {
  const { cancel, typeName } = props;
  return (
    <KitConfirmDialog
      {...props}
      cancel={cancel ?? translate('cancel')}
      typeLabel={typeName && translate('ac.typeToConfirm', { name: typeName })}
    />
  );
}
