import type { ComponentType } from 'react';

interface ServerDialogProps {
  onClose: () => void;
}

let Dialog: ComponentType<ServerDialogProps> | undefined;

/** Sets the dialog that connects an MCP server. It is registered because it belongs to another feature. */
export const registerServerDialog = (view: ComponentType<ServerDialogProps>): void => {
  Dialog = view;
};

export const ServerDialog = ({ open, onClose }: ServerDialogProps & { open: boolean }) =>
  open && Dialog ? <Dialog onClose={onClose} /> : null;
