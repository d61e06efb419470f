import { Suspense } from 'react';
import { lazyPart } from '#/components/lazyPart';
import { useImportContactsAsPatients } from '../import/useImportContactsAsPatients';
import type { usePatientImport } from './usePatientImport';

const ImportContactsDialog = lazyPart(() => import('../import/dialog/ImportContactsDialog'));
const XlsxImportFormLayer = lazyPart(async () => ({
  default: (await import('../import/spreadsheet/XlsxImportFormLayer')).XlsxImportFormLayer,
}));

type Props = Pick<ReturnType<typeof usePatientImport>, 'batch' | 'dialog' | 'spreadsheet' | 'choose'>;

/** The layers of an import: one chooses an Excel file, the other the contacts. */
export function PatientImportLayers({ batch, dialog, spreadsheet, choose }: Props) {
  const importContacts = useImportContactsAsPatients(batch?.kind ?? 'vcf');
  return (
    <Suspense fallback={null}>
      {spreadsheet.isWanted && (
        <XlsxImportFormLayer
          isOpen={spreadsheet.isOpen}
          onClose={spreadsheet.close}
          onContactsParsed={(read) => choose('xlsx', read)}
        />
      )}
      {batch && (
        <ImportContactsDialog
          // Contacts get new ids each time they are read: so the dialog keeps no ticks from the last time.
          key={(batch.contacts[0] ?? batch.invalidContacts[0])?.id}
          {...batch}
          isOpen={dialog.isOpen}
          onClose={dialog.close}
          onImport={importContacts}
          defaultIsSelected={batch.kind === 'device' || batch.kind === 'xlsx'}
        />
      )}
    </Suspense>
  );
}
