/*
 * Renders the row of buttons of a call and, above it in the markup, the menu for switching agents.
 * The handlers and the mute state come from the `CallView`, and the row itself holds just whether
 * the menu is open. `CallSwitchMenu` gets the ref of the switch button, to recognise clicks on it
 * and to give the focus back.
 */
import { Icon } from 'bolm-ui/icon';
import type { IconName } from 'bolm-ui/icon-names';
import { type ComponentProps, useCallback, useRef, useState } from 'react';
import { translate } from '@/lib/texts/translate';
import type { CallView } from '../call-view';
import { CallSwitchMenu } from './call-switch-menu';

interface CallButtonProps extends Omit<ComponentProps<'button'>, 'children'> {
  icon: IconName;
  label: string;
  caption: string;
}

/**
 * The caption is hidden from screen readers because `label` already names the button. `rest` also
 * carries the `ref` of the switch button.
 */
const CallButton = ({ icon, label, caption, ...rest }: CallButtonProps) => (
  <div className="call-button">
    <button type="button" aria-label={label} {...rest}>
      <Icon name={icon} size={20} />
    </button>
    <span aria-hidden>{caption}</span>
  </div>
);

export function CallButtons({ view }: { view: CallView }) {
  const { muted, switchItems, onSwitch } = view;
  const [choosing, setChoosing] = useState(false);
  const switchButton = useRef<HTMLButtonElement>(null);
  // Must keep its identity: the menu's effect depends on it and focuses the first entry whenever
  // it runs, so a new function on each render would pull the focus back there.
  const close = useCallback(() => setChoosing(false), []);
  return (
    <div className="call-buttons">
      {choosing && onSwitch && (
        <CallSwitchMenu items={switchItems} button={switchButton} onPick={onSwitch} onClose={close} />
      )}
      <CallButton
        icon={muted ? 'micOff' : 'mic'}
        label={translate(muted ? 'callD1.unmute' : 'callD1.mute')}
        caption={translate(muted ? 'callD1.mutedShort' : 'callD1.mic')}
        aria-pressed={muted}
        onClick={view.onMute}
      />
      <CallButton
        icon="keyboard"
        label={translate('callD1.write')}
        caption={translate('callD1.write')}
        onClick={view.onWrite}
      />
      {switchItems.length > 1 && onSwitch && (
        <CallButton
          ref={switchButton}
          icon="users"
          label={translate('callD1.switchLabel')}
          caption={translate('callD1.switch')}
          aria-haspopup="menu"
          aria-expanded={choosing}
          onClick={() => setChoosing(!choosing)}
        />
      )}
      <CallButton
        icon="phoneOff"
        label={translate('voiceChat.hangUp')}
        caption={translate('voiceChat.hangUp')}
        data-hang-up
        onClick={view.onEnd}
      />
    </div>
  );
}
