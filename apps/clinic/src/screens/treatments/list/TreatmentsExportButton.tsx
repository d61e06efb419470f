/*
 * Offers the export menu for the treatments that match the current filters and search. When the
 * export asks for rows, they are fetched through the list's query builder, decoded and turned into
 * export items, rather than taken from the screen, so the result doesn't depend on how far
 * somebody has scrolled.
 */
import { ExportMenuButton } from '#/components/export/ExportMenuButton';
import { useSystem } from '#/library/data/liveQueries';
import { fetchAllDatabaseListRows } from '#/library/export/fetchAllRows';
import { useLocale } from '#/library/locale/LocaleProvider';
import { usePartRemark } from '#/records/team/usePartRemark';
import { decodeClinicTreatmentRow } from '#/records/treatments/list/clinicTreatmentRow';
import { createBuildClinicTreatmentsQuery } from '#/records/treatments/list/createBuildClinicTreatmentsQuery';
import type { TreatmentsFilters } from '#/records/treatments/list/treatmentsFilters';
import { treatmentsExportConfig, treatmentsExportFilters } from './treatmentsExport';
import { useClinicTreatmentsQuery } from './useClinicTreatments';

type Props = { filters: TreatmentsFilters; searchText: string; isEmpty: boolean };

/** Exports the filtered list, together with the names of its filters. */
export function TreatmentsExportButton({ filters, searchText, isEmpty }: Props) {
  const { db, dialect, dbHelpers } = useSystem();
  const { locale } = useLocale();
  // Takes the same filters and search text as the list on the screen; passing others would export
  // something that the viewer doesn't see.
  const query = useClinicTreatmentsQuery({ filters, searchText });
  const remarks = usePartRemark('treatments');
  return (
    <ExportMenuButton
      config={treatmentsExportConfig(locale)}
      filters={treatmentsExportFilters(filters, searchText)}
      fetchRows={(toItem, steps) =>
        fetchAllDatabaseListRows({
          table: 'treatments',
          buildQuery: createBuildClinicTreatmentsQuery(query),
          // Raw database rows have to be decoded first, since the export's `toItem` works on
          // clinic treatment rows.
          toItem: (row) => toItem(decodeClinicTreatmentRow(row)),
          db,
          dialect,
          dbHelpers,
          ...steps,
        })
      }
      remarks={remarks}
      isEmpty={isEmpty}
    />
  );
}
