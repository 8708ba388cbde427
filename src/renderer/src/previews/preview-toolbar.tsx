/*
 * Lays out the controls above a preview and reports each click through a callback. It keeps no
 * state: the parent passes in the history flags, device and size, and must pass changed values
 * back for the buttons to follow. Back, forward and the external browser are disabled unless the
 * preview is live.
 */
import { translate } from '@/lib/texts/translate';
import { AreaIconButton } from '@/ui/area/area-icon-button';
import { SegmentedControl } from '@/ui/segmented-control';

/**
 * Each value is also the end of a text key, such as `pva.tablet`, and the options below list the
 * values again. A new device therefore needs a text and an entry there.
 */
export type Device = 'desktop' | 'tablet' | 'phone';

interface PreviewToolbarProps {
  live: boolean;
  /**
   * `back` and `fwd` say whether the history has an entry in that direction; they count only
   * together with `live`.
   */
  back: boolean;
  fwd: boolean;
  device: Device;
  large: boolean;
  onBack: () => void;
  onForward: () => void;
  onReload: () => void;
  onDevice: (device: Device) => void;
  onBrowser: () => void;
  /**
   * Receives the wanted size, not a toggle signal: with `large` true, a click passes false.
   */
  onLarge: (large: boolean) => void;
  onClose: () => void;
}

/** Shows the buttons of a browser, and a choice of devices that sets the page's width. */
export function PreviewToolbar(props: PreviewToolbarProps) {
  const { live, back, fwd, device, large } = props;
  return (
    <div className="preview-toolbar">
      <AreaIconButton
        sm
        icon="arrowLeft"
        label={translate('pva.back')}
        tipSide="bottom"
        disabled={!live || !back}
        onClick={props.onBack}
      />
      <AreaIconButton
        sm
        icon="arrowRight"
        label={translate('pva.forward')}
        tipSide="bottom"
        disabled={!live || !fwd}
        onClick={props.onForward}
      />
      <AreaIconButton
        sm
        icon="refresh"
        label={translate('preview.reload')}
        tipSide="bottom"
        onClick={props.onReload}
      />
      <div className="preview-device">
        <SegmentedControl
          size="sm"
          label={translate('pva.device')}
          value={device}
          onChange={props.onDevice}
          options={(['desktop', 'tablet', 'phone'] as const).map((value) => ({
            value,
            label: translate(`pva.${value}`),
          }))}
        />
      </div>
      <span className="preview-toolbar-end" />
      <AreaIconButton
        sm
        icon="external"
        label={translate('preview.openBrowser')}
        tipSide="bottom"
        disabled={!live}
        onClick={props.onBrowser}
      />
      <AreaIconButton
        sm
        icon={large ? 'minimize' : 'expand'}
        label={translate(large ? 'pva.small' : 'pva.large')}
        tipSide="bottom"
        active={large}
        onClick={() => props.onLarge(!large)}
      />
      <AreaIconButton sm icon="x" label={translate('ar.close')} tipSide="bottom" onClick={props.onClose} />
    </div>
  );
}
