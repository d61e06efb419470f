import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { useSystem, useSystemStatus } from '#/library/data/liveQueries';
import { buildExportPayload } from '#/library/export/buildExportPayload';
import type { ExportConfig, FetchRows } from '#/library/export/ExportConfig';
import { exportDocument } from '#/library/export/exportDocument';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useOrganization } from '#/library/user/organizationContext';
import { stage } from '#/utils/inSteps';
import { showToast } from '../toast';
import type { RunExport } from './useExport';

export type ExportedList<Row, Filters extends object> = {
  config: ExportConfig<Row, Filters>;
  filters: Filters;
  fetchRows: FetchRows<Row>;
  /** The name of the patient, member or lab to whom the list belongs. */
  whose?: (db: Kysely<ClinicDatabase>, organizationId: string) => string | Promise<string>;
  /** What the file says above the list, such as that the member may read only a part of the rows. */
  remarks?: readonly string[];
};

/** The share of the progress that reading the rows takes. */
const READ = 0.6;

/** Exports a list of the selected clinic, with a description of its filters, into a file or to a printer. */
export const useListExport = <Row, Filters extends object>({
  config,
  filters,
  fetchRows,
  whose,
  remarks,
}: ExportedList<Row, Filters>): RunExport => {
  const { db } = useSystem();
  const { isFirstSyncCompleted: isSynced } = useSystemStatus();
  const { locale } = useLocale();
  const { organizationId, allOrganizations } = useOrganization();
  const organizationName = allOrganizations.find(({ id }) => id === organizationId)?.name ?? '';

  return async (format, steps) => {
    // Nobody could tell from the file that it has only some of the rows.
    if (!isSynced) {
      showToast({
        id: 'export',
        text: 'بعض البيانات لم يصل إلى هذا الجهاز بعد. يمكن التصدير بعد انتهاء المزامنة الأولى.',
        tone: 'warning',
      });
      return false;
    }
    const list = { config, whose: await whose?.(db, organizationId), remarks, rows: fetchRows, filters };
    const payload = await buildExportPayload(
      { ...list, db, organizationId, organizationName, locale },
      stage(steps, 0, READ),
    );
    return exportDocument(payload, format, locale, stage(steps, READ, 1));
  };
};
