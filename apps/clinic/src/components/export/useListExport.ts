import { useSystem } from '#/library/data/liveQueries';
import { buildExportPayload } from '#/library/export/buildExportPayload';
import type { ExportConfig } from '#/library/export/ExportConfig';
import { exportDocument } from '#/library/export/exportDocument';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useOrganization } from '#/library/user/organizationContext';
import { stage } from '#/utils/inSteps';
import type { RunExport } from './useExport';

export type ExportedList<Row, Filters extends object> = {
  config: ExportConfig<Row, Filters>;
  filters: Filters;
  /** Every row that the list would show, not only the pages that it has loaded. */
  fetchRows: (signal: AbortSignal) => Promise<readonly Row[]>;
  /** In place of the configuration's own title. */
  title?: string;
};

/** How much of the whole the gathering of the cells takes. */
const GATHERED = 0.3;

/** Writes a list of the selected clinic, with the filters that it stands under, into a file or on paper. */
export const useListExport = <Row, Filters extends object>({
  config,
  filters,
  fetchRows,
  title = config.title,
}: ExportedList<Row, Filters>): RunExport => {
  const { db } = useSystem();
  const { locale } = useLocale();
  const { organizationId, allOrganizations } = useOrganization();
  const organizationName = allOrganizations.find(({ id }) => id === organizationId)?.name ?? '';

  return async (format, steps) => {
    const rows = await fetchRows(steps.signal);
    const payload = await buildExportPayload(
      { config: { ...config, title }, rows, filters, db, organizationId, organizationName, locale },
      stage(steps, 0, GATHERED),
    );
    return exportDocument(payload, format, locale, stage(steps, GATHERED, 1));
  };
};
