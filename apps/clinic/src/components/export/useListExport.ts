import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { useSystem, useSystemStatus } from '#/library/data/liveQueries';
import { buildExportPayload } from '#/library/export/buildExportPayload';
import type { ExportConfig } from '#/library/export/ExportConfig';
import { exportDocument } from '#/library/export/exportDocument';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useOrganization } from '#/library/user/organizationContext';
import { type Steps, stage } from '#/utils/inSteps';
import { showToast } from '../toast';
import type { RunExport } from './useExport';

export type ExportedList<Row, Filters extends object> = {
  config: ExportConfig<Row, Filters>;
  filters: Filters;
  /** Every row that the list would show, not only the pages that it has loaded. */
  fetchRows: (steps: Steps) => Promise<readonly Row[]>;
  /** The name of the patient, member or lab to whom the list belongs. */
  whose?: (db: Kysely<ClinicDatabase>, organizationId: string) => string | Promise<string>;
  /** What the file says above the list, such as that the member may read only a part of the rows. */
  remarks?: readonly string[];
};

/** The progress once the rows are read, and once their cells are collected. */
const READ = 0.5;
const GATHERED = 0.6;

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
    const rows = await fetchRows(stage(steps, 0, READ));
    const list = { config, whose: await whose?.(db, organizationId), remarks, rows, filters };
    const payload = await buildExportPayload(
      { ...list, db, organizationId, organizationName, locale },
      stage(steps, READ, GATHERED),
    );
    return exportDocument(payload, format, locale, stage(steps, GATHERED, 1));
  };
};
