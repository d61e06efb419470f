/*
 * Shows the menu of imports and exports and carries out what is chosen there. The key of the
 * pressed item goes to choose, which starts either an import of that kind or an export in that
 * format. The export fetches its rows with the filters, the order and the search of the list, so
 * that the result follows what the list was asked for. The layers of the import and the progress
 * of the export stand beside the menu's surface, not inside it, and so don't depend on its content
 * being shown.
 */
import ContactRound from 'lucide-react-native/icons/contact-round';
import FileSpreadsheet from 'lucide-react-native/icons/file-spreadsheet';
import Sheet from 'lucide-react-native/icons/sheet';
import Smartphone from 'lucide-react-native/icons/smartphone';
import type { RefObject } from 'react';
import type { View } from 'react-native';
import { drawExportItems, ExportProgress } from '#/components/export/ExportMenu';
import { useExport } from '#/components/export/useExport';
import { useListExport } from '#/components/export/useListExport';
import { MenuSurface } from '#/components/layers/ResponsiveMenu';
import { useMenuItemProtectProps } from '#/components/permissions/useMenuItemProtectProps';
import { useSystem } from '#/library/data/liveQueries';
import type { FetchRows } from '#/library/export/ExportConfig';
import type { ExportFormat } from '#/library/export/exportDocument';
import type { PatientListRow } from '#/records/patients/list/decodePatientRow';
import type { PatientFilters } from '#/records/patients/list/patientFilters';
import { ADD_PATIENTS } from '#/records/patients/patientAbilities';
import { usePartRemark } from '#/records/team/usePartRemark';
import { searchForExport } from '#/records/treatments/list/treatmentExport';
import { mergeClasses } from '#/utils/mergeClasses';
import { isDeviceContactPickerAvailable } from '../import/dialog/pickContactsFromDevice';
import { fetchPatientsForExport } from './fetchPatientsForExport';
import { PatientImportLayers } from './PatientImportLayers';
import { patientsExportConfig } from './patientsExportConfig';
import { usePatientImport } from './usePatientImport';
import { usePatientListQuery } from './usePatientRows';

export type PatientOptionsMenuProps = {
  filters: PatientFilters;
  searchTerm: string;
  isOpen: boolean;
  onClose: () => void;
  buttonRef: RefObject<View | null>;
};

/**
 * Filtered once, when the module is loaded: where no contact picker is available then, the entry
 * for the device is absent from the menu and from the lookup in choose.
 */
const IMPORTS = (
  [
    { kind: 'device', icon: Smartphone, label: 'من جهات اتصال الهاتف' },
    { kind: 'vcf', icon: ContactRound, label: 'من ملف جهات اتصال VCF' },
    { kind: 'csv', icon: Sheet, label: 'من ملف جهات اتصال CSV' },
    { kind: 'xlsx', icon: FileSpreadsheet, label: 'من ملف Excel' },
  ] as const
).filter(({ kind }) => kind !== 'device' || isDeviceContactPickerAvailable());

/** The menu that imports patients and exports the list. */
export default function PatientOptionsMenu({
  filters,
  searchTerm,
  isOpen,
  onClose,
  buttonRef,
}: PatientOptionsMenuProps) {
  const { db, dialect, dbHelpers } = useSystem();
  // The export wants the sort key alone, so sorting is taken apart; the rest is passed on to the
  // fetch as it is.
  const { sorting, ...query } = usePatientListQuery(filters);
  // Both arguments come from the export that calls this. The steps are spread last, so they win
  // over a value of the same name.
  const fetchRows: FetchRows<PatientListRow> = (toItem, steps) =>
    fetchPatientsForExport({
      ...query,
      sort: sorting.sort,
      filters,
      searchTerm,
      db,
      dialect,
      dbHelpers,
      toItem,
      ...steps,
    });
  // Describes the export to useListExport. The rows themselves are chosen in fetchRows, from the
  // plain filters and the search term.
  const exported = { ...filters, search: searchForExport(searchTerm) };
  const partRemark = usePartRemark('debts');
  // The hook above runs on each render, as hooks must, but its remark is used just for lists
  // filtered by debt: with hasBalance set it goes along, with neither filter set there is none.
  const remarks = filters.overdue || filters.hasBalance ? partRemark : undefined;
  const { progress, start, cancel } = useExport(
    useListExport({ config: patientsExportConfig, filters: exported, fetchRows, remarks }),
  );
  // What remains besides start is the state of the import, which PatientImportLayers needs in
  // full.
  const { start: startImport, ...running } = usePatientImport();
  // The two are handled differently below: isHidden removes the imports together with their
  // separator, while isDisabled merely dims them.
  const { isDisabled, isHidden } = useMenuItemProtectProps({ ability: ADD_PATIENTS });
  // The key "import-csv" matches the kind csv and starts that import. A key that matches no import
  // is taken for an export format, so an item of another sort needs a branch of its own before the
  // last one. The prefix must stay the same here and in the keys of the items.
  const choose = (key: string) => {
    const chosen = IMPORTS.find(({ kind }) => key === `import-${kind}`);
    if (chosen) startImport(chosen.kind);
    else void start(key as ExportFormat);
  };
  return (
    <>
      <MenuSurface label="المزيد من الخيارات" isOpen={isOpen} close={onClose} anchorRef={buttonRef} onAction={choose}>
        {(parts) => (
          <>
            {!isHidden && (
              <>
                <parts.Section title="استيراد المرضى">
                  {IMPORTS.map(({ kind, icon, label }) => (
                    <parts.Item
                      key={`import-${kind}`}
                      textValue={label}
                      // Not disabled: whoever presses it is told why not.
                      className={mergeClasses(isDisabled && 'opacity-40')}
                      testID={`import-${kind}`}
                    >
                      <parts.Icon as={icon} />
                      <parts.Label>{label}</parts.Label>
                    </parts.Item>
                  ))}
                </parts.Section>
                <parts.Separator />
              </>
            )}
            <parts.Section title="تصدير القائمة">{drawExportItems(parts)}</parts.Section>
          </>
        )}
      </MenuSurface>
      <PatientImportLayers {...running} />
      <ExportProgress title={patientsExportConfig.title} progress={progress} cancel={cancel} />
    </>
  );
}
