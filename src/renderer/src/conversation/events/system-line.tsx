/*
 * Renders a one-line note with an icon, whose `msg-` element id has the same form as that of the
 * other rows in the message list.
 */
import { Icon } from 'bolm-ui/icon';
import type { IconName } from 'bolm-ui/icon-names';
import type { ReactNode } from 'react';

interface SystemLineProps {
  id: string;
  icon: IconName;
  title?: string;
  children: ReactNode;
  actions?: ReactNode;
}

/** Shows a small note between the messages. */
export const SystemLine = ({ id, icon, title, children, actions }: SystemLineProps) => (
  <div id={`msg-${id}`} className="msg msg-note" title={title}>
    <Icon name={icon} size={12} />
    <span>{children}</span>
    {actions}
  </div>
);
