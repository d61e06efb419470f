import { useSystem } from '../../library/data/liveQueries';
import { buildExportPayload } from '../../library/export/buildExportPayload';
import type { ExportConfig } from '../../library/export/ExportConfig';
import { exportDocument } from '../../library/export/exportDocument';
import { stage } from '../../library/export/inSteps';
import { useLocale } from '../../library/locale/LocaleProvider';
import { useOrganization } from '../../library/user/organizationContext';
import { type ExportLook, ExportMenu } from './ExportMenu';
import type { RunExport } from './useExport';

type Props<Row, Filters extends object> = ExportLook & {
  config: ExportConfig<Row, Filters>;
  filters: Filters;
  /** Every row that the list would show, not only the pages that it has loaded. */
  fetchRows: (signal: AbortSignal) => Promise<readonly Row[]>;
  isEmpty: boolean;
  /** In place of the configuration's own title. */
  title?: string;
};

/** How much of the whole the gathering of the cells takes. */
const GATHERED = 0.3;

/** The export of a list, with the filters that it stands under. */
export function ExportMenuButton<Row, Filters extends object>({
  config,
  filters,
  fetchRows,
  title = config.title,
  ...look
}: Props<Row, Filters>) {
  const { db } = useSystem();
  const { locale } = useLocale();
  const { organizationId, allOrganizations } = useOrganization();
  const organizationName = allOrganizations.find(({ id }) => id === organizationId)?.name ?? '';

  const run: RunExport = async (format, steps) => {
    const rows = await fetchRows(steps.signal);
    const payload = await buildExportPayload(
      { config: { ...config, title }, rows, filters, db, organizationId, organizationName, locale },
      stage(steps, 0, GATHERED),
    );
    return exportDocument(payload, format, locale, stage(steps, GATHERED, 1));
  };
  return <ExportMenu {...look} title={title} run={run} />;
}
