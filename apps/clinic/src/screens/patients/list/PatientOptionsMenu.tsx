import type { RefObject } from 'react';
import type { View } from 'react-native';
import { drawExportItems, ExportProgress } from '../../../components/export/ExportMenu';
import { useExport } from '../../../components/export/useExport';
import { useListExport } from '../../../components/export/useListExport';
import { MenuSurface } from '../../../components/layers/ResponsiveMenu';
import { useSystem } from '../../../library/data/liveQueries';
import type { ExportFormat } from '../../../library/export/exportDocument';
import type { PatientFilters } from '../../../records/patients/list/patientFilters';
import { fetchPatientsForExport } from './fetchPatientsForExport';
import { patientsExportConfig } from './patientsExportConfig';
import { usePatientListQuery } from './usePatientRows';

export type PatientOptionsMenuProps = {
  filters: PatientFilters;
  searchTerm: string;
  isOpen: boolean;
  onClose: () => void;
  buttonRef: RefObject<View | null>;
};

/** Takes the list out of the application. */
export default function PatientOptionsMenu({
  filters,
  searchTerm,
  isOpen,
  onClose,
  buttonRef,
}: PatientOptionsMenuProps) {
  const { db, dialect, dbHelpers } = useSystem();
  const { sorting, ...query } = usePatientListQuery(filters);
  const fetchRows = (signal: AbortSignal) =>
    fetchPatientsForExport({ ...query, sort: sorting.sort, filters, searchTerm, db, dialect, dbHelpers, signal });
  const { progress, start, cancel } = useExport(useListExport({ config: patientsExportConfig, filters, fetchRows }));
  return (
    <>
      <MenuSurface
        label="المزيد من الخيارات"
        isOpen={isOpen}
        close={onClose}
        anchorRef={buttonRef}
        onAction={(key) => void start(key as ExportFormat)}
      >
        {drawExportItems}
      </MenuSurface>
      <ExportProgress title={patientsExportConfig.title} progress={progress} cancel={cancel} />
    </>
  );
}
