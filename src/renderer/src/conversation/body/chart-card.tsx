/*
 * Connects the kit's chart to the app: callers pass the data and, if they like, a height and a
 * ref, while labels, locale, export and the error toast are filled in here. Labels and locale are
 * read again at every render.
 */
import { Chart, type ChartHandle } from 'bolm-ui/chart/chart';
import type { ChartData } from 'bolm-ui/chart/data';
import { showToast } from 'bolm-ui/toast';
import { saveBlob } from 'bolm-ui/tools/save-blob';
import type { Ref } from 'react';
import { translate } from '@/lib/texts/translate';
import { uiLocale } from '@/ui/dates';
import { chartLabels } from '@/ui/tool-labels';
import '@/ui/chart-texts';

interface ChartCardProps {
  spec: ChartData;
  height?: number;
  ref?: Ref<ChartHandle>;
}

export const ChartCard = ({ spec, height, ref }: ChartCardProps) => (
  <Chart
    ref={ref}
    className="chart-card"
    data={spec}
    height={height}
    labels={chartLabels()}
    locale={uiLocale()}
    onExport={saveBlob}
    onError={() => showToast({ tone: 'error', title: translate('chart.exportFailed') })}
  />
);
