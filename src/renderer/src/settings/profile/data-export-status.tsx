/*
 * Turns the state of a data export into rows for a settings card: under way, ready to download,
 * failed, or a request problem. The rows are not exclusive, since a finished export can stay
 * downloadable while a new one is being requested. The flags are worked out first, and if none of
 * them holds, the heading and card are left out as well.
 */
import { Button } from 'bolm-ui/button';
import type { DataExport } from '@/lib/records/account';
import { translate } from '@/lib/texts/translate';
import { openUrlExternally } from '@/rich-text/links';
import { useStillValid } from '@/runs/clock';
import { formatLongDate, uiLocale } from '@/ui/dates';
import { SettingsCard, SettingsGroupHead, SettingsLine } from '@/ui/settings-rows';
import { exportSize } from './export-size';
import type { DataExportState } from './use-data-export';

/**
 * A missing or zero size appears as a dash, while 1536 bytes become 1.5 KB in English.
 */
const readyText = ({ size_bytes, expires_at }: DataExport) =>
  translate('s1.acc.exportReadySub', {
    size: exportSize(size_bytes, uiLocale()),
    date: formatLongDate(expires_at),
  });

/** Shows the state of the latest export, or nothing if there is none to report. */
export function DataExportStatus({ ex, onAgain }: { ex: DataExportState; onAgain: () => void }) {
  const { busy, error } = ex;
  // The hook works on lists, so the single export is wrapped and taken out again. If the list
  // comes back empty, latest is undefined and neither the ready nor the failed row appears.
  const [latest] = useStillValid(ex.latest ? [ex.latest] : []);
  // A ready export without a download link gives no row, because the button would have nothing to
  // open.
  const url = latest?.status === 'ready' && latest.download_url;
  const failed = latest?.status === 'failed';
  // After a failure, the retry button shows the progress, so it needs no row of its own.
  const underWay = ex.underWay || (busy && !failed);
  // A running export hides an error. A failed export doesn't, so its retry row and the message of
  // a failed new request can appear together.
  const problem = !underWay && error;
  if (!underWay && !url && !failed && !problem) return null;
  return (
    <>
      <SettingsGroupHead>{translate('s1.acc.data')}</SettingsGroupHead>
      <SettingsCard>
        {underWay && (
          <SettingsLine
            lead="download"
            title={translate('s1.acc.exportPending')}
            sub={translate('s1.acc.exportPendingSub')}
          />
        )}
        {url && (
          <SettingsLine
            lead="download"
            title={translate('s1.acc.exportReady')}
            sub={readyText(latest)}
            end={
              <Button size="sm" icon="download" onClick={() => openUrlExternally(url)}>
                {translate('data.download')}
              </Button>
            }
          />
        )}
        {failed && (
          <SettingsLine
            lead="alert"
            title={translate('s1.acc.exportFailed')}
            sub={translate('s1.acc.exportFailedSub')}
            end={
              <Button size="sm" variant="ghost" loading={busy} onClick={onAgain}>
                {translate('s1.acc.exportAgain')}
              </Button>
            }
          />
        )}
        {problem && <SettingsLine lead="alert" title={<span role="alert">{problem}</span>} />}
      </SettingsCard>
    </>
  );
}
