/*
 * Shows a patient's documents with the filled forms above them, and connects the ways of adding
 * files to one upload path. The outer component starts the queries and waits for the first rows;
 * the inner one then chooses between an empty state and the explorer. Picked, photographed, pasted
 * and dropped files go through the same ingest function and on to the upload. The id of the open
 * document comes from the page's address and drives the viewer, which lies over either branch.
 * Rights and sync progress decide which actions and messages appear.
 */
import { useValue } from '@legendapp/state/react';
import { useCallback } from 'react';
import { View } from 'react-native';
import { PageList } from '#/components/lists/PageList';
import { useIsReadWhole } from '#/components/lists/useIsReadWhole';
import { Spinner } from '#/components/Spinner';
import { Text } from '#/components/Text';
import { useHeaderCollapse } from '#/components/tabs/headerCollapse';
import { useIsAtLeast, useIsTouch } from '#/components/viewport';
import { useLiveQuery, usePrioritySyncStatus, useStartLiveQuery, useSystemStatus } from '#/library/data/liveQueries';
import { useLocale } from '#/library/locale/LocaleProvider';
import { isTrulyOffline$ } from '#/library/session/offline';
import { useOrganization } from '#/library/user/organizationContext';
import { countTreatedFiles } from '#/utils/countFiles';
import { createBuildFilledFormsQuery } from '../intakeForms/filled/createBuildFilledFormsQuery';
import { FilledFormsList } from '../intakeForms/filled/FilledFormsList';
import { FillNewFormAction } from '../intakeForms/filled/FillNewFormAction';
import { ShownFilledForm } from '../intakeForms/filled/ShownFilledForm';
import { createBuildTemplatesQuery } from '../intakeForms/templates/createBuildTemplatesQuery';
import { usePatientId } from '../patients/PatientIdProvider';
import { useImpliedTreatmentId } from '../treatments/impliedContext';
import { AddDocumentsButton, AddDocumentsFab } from './AddDocuments';
import { SkippedFilesLayer } from './adding/SkippedFilesLayer';
import { clipboardImagesSupported } from './adding/sources';
import { useFileIngestion } from './adding/useFileIngestion';
import { usePhotograph } from './adding/usePhotograph';
import { useUploadPatientDocuments } from './adding/useUploadPatientDocuments';
import type { ExplorerDocument } from './ExplorerDocument';
import { FileExplorer } from './explorer/FileExplorer';
import { DocumentDropOverlay } from './explorer/offering/DocumentDropOverlay';
import { useDocumentDropZone } from './explorer/offering/useDocumentDropZone';
import { usePastedFiles } from './explorer/offering/usePastedFiles';
import { usePasteFromClipboard } from './explorer/offering/usePasteFromClipboard';
import { usePickFiles } from './explorer/offering/usePickFiles';
import { useExplorerOrderPreferences } from './explorer/order/explorerPreferences';
import { NoDocuments } from './NoDocuments';
import { ShownDocument, useShownDocumentId } from './ShownDocument';
import { useDownloadDocument } from './transfers/useDownloadDocument';
import { useShareDocuments } from './transfers/useShareDocuments';
import { useDocumentHandlers } from './useDocumentHandlers';
import { useDocumentRights } from './useDocumentRights';
import { usePatientDocuments } from './usePatientDocuments';

/** A patient's photos, X-rays and papers; on a treatment's page, those of that treatment. */
export function PatientDocuments() {
  const patientId = usePatientId();
  const { organizationId } = useOrganization();
  // Undefined outside a treatment's page; the queries, the upload and the texts below all depend
  // on that difference.
  const treatmentId = useImpliedTreatmentId();
  // The filled forms stand above the documents. They are few, so they are read first: later, they would push the
  // documents down.
  useStartLiveQuery(createBuildFilledFormsQuery(organizationId, patientId, treatmentId), 'patient:filled-forms');
  useStartLiveQuery(createBuildTemplatesQuery(organizationId), 'patient:form-templates');
  // An empty array is truthy, so a patient without documents still gets the empty state. Only a
  // result that isn't there yet renders nothing.
  const { documents, refresh } = usePatientDocuments({ patientId, treatmentId });
  // No Suspense: React would show its fallback for 300 ms, though the rows are there after a few.
  return documents ? <Documents {...{ patientId, organizationId, treatmentId, documents, refresh }} /> : null;
}

type Props = {
  patientId: string;
  organizationId: string;
  treatmentId?: string;
  documents: readonly ExplorerDocument[];
  refresh: () => Promise<void>;
};

function Documents({ patientId, organizationId, treatmentId, documents, refresh }: Props) {
  const isTouch = useIsTouch();
  const { numberFormatter } = useLocale();
  // Without a collapsing header around it, the tab has no inset and the drop overlay starts at the
  // top.
  const { headerInset = 0 } = useHeaderCollapse() ?? {};
  const isOfTreatment = treatmentId !== undefined;
  const isEmpty = documents.length === 0;
  // Documents have the last sync priority, 4.
  const hasAllDocuments = usePrioritySyncStatus(4);
  // Two things must hold before the list may count as complete: the first sync is over, and the
  // documents' own priority has arrived. Until then an empty list means "not here yet", not
  // "none". The hook also gets refresh, to read the list again.
  const isComplete = useIsReadWhole(useSystemStatus().isFirstSyncCompleted && hasAllDocuments, refresh);

  // canAdd switches off dropping and pasting, and removes the actions of the empty state and the
  // floating buttons. The toolbar button stays, and is given addAbility instead.
  const { canAdd, addAbility, canWrite } = useDocumentRights(treatmentId);
  const { upload, adding, getFreeBytes } = useUploadPatientDocuments({ patientId, treatmentId });
  // The one entrance for new files: each source below hands its files to ingest, which passes them
  // to upload. What it skips is shown by the layer at the end of the tab.
  const { ingest, skipped } = useFileIngestion(upload, { getFreeBytes });
  const pick = usePickFiles(ingest);
  const { photograph, camera } = usePhotograph(ingest);
  const paste = usePasteFromClipboard(ingest);
  const { dropRef, isDragOver } = useDocumentDropZone({ onAdd: ingest, enabled: canAdd });
  // Hooks can't be called conditionally, so members without the right get a disabled listener
  // rather than none.
  usePastedFiles({ onAdd: ingest, enabled: canAdd });

  const [shownId, show] = useShownDocumentId();
  // Keeps its identity between renders while show does, so the explorer doesn't get a new handler
  // each time.
  const open = useCallback(({ id }: ExplorerDocument) => show(id), [show]);
  const download = useDownloadDocument(patientId);
  const { share } = useShareDocuments(patientId);
  const handlers = useDocumentHandlers();

  // Undefined when nothing is being added, which is what the empty state and the explorer's footer
  // test for.
  const addingText =
    adding.length > 0 ? `جارٍ إضافة ${countTreatedFiles(adding.length, numberFormatter.format)}` : undefined;
  // Gives each list its own key: patient p1 has "patient-documents:p1:", and treatment t1 of that
  // patient "patient-documents:p1:t1". The empty list and the explorer share it.
  const placeKey = `patient-documents:${patientId}:${treatmentId ?? ''}`;

  // Same builder, arguments and key as the query started in PatientDocuments, so that its early
  // start benefits this read. Change them together.
  const buildForms = createBuildFilledFormsQuery(organizationId, patientId, treatmentId);
  const hasForms = Boolean(useLiveQuery(buildForms, 'patient:filled-forms').data?.length);
  // On a treatment's page all documents belong to one treatment, so grouping by it is not offered.
  // ShownDocument passes the same option, which keeps the viewer's order equal to the list's.
  const { groupBy } = useExplorerOrderPreferences({ allowTreatmentGrouping: !isOfTreatment });
  const place = { patientId, organizationId, treatmentId };
  const fillForm = (
    <FillNewFormAction
      {...place}
      templateType={isOfTreatment ? 'treatment' : 'patient'}
      className={isEmpty ? 'my-2' : 'my-1'}
    />
  );
  // Decides where the action for filling a form goes: into the toolbar on wide screens without
  // touch, otherwise beside the forms. An empty tab has no toolbar, so there the action must stay
  // with the forms, or it would vanish.
  const hasToolbarRoom = useIsAtLeast('lg') && !isTouch && !isEmpty;
  // The line separates the forms from ungrouped documents; with groups, or with no documents
  // below, it is left out.
  const forms = (
    <FilledFormsList {...place} action={!hasToolbarRoom && fillForm} hasLine={!isEmpty && groupBy === 'none'} />
  );
  // The drop target wraps both branches, so files can be dropped on an empty tab too. The viewer,
  // the skipped files and the camera also stand outside the branches: they stay mounted when the
  // first document arrives and the empty state gives way to the explorer.
  return (
    <View ref={dropRef} className="flex-1" testID="documents-tab">
      {isEmpty ? (
        <PageList
          rows={documents}
          keyOf={({ id }) => id}
          renderItem={() => null}
          placeKey={placeKey}
          ListHeaderComponent={forms}
          ListEmptyComponent={
            <NoDocuments
              isOfTreatment={isOfTreatment}
              hasForms={hasForms}
              isComplete={isComplete}
              addingText={addingText}
              onPick={canAdd ? pick : undefined}
              onPhotograph={canAdd ? photograph : undefined}
            />
          }
        />
      ) : (
        <FileExplorer
          {...handlers}
          documents={documents}
          placeKey={placeKey}
          isOfTreatment={isOfTreatment}
          canWrite={canWrite}
          addActions={
            !isTouch && (
              <View className="flex-row items-center gap-2">
                {hasToolbarRoom && fillForm}
                <AddDocumentsButton
                  ability={addAbility}
                  onPick={pick}
                  onPaste={canAdd && clipboardImagesSupported() ? paste : undefined}
                />
              </View>
            )
          }
          floatingActions={isTouch && canAdd && <AddDocumentsFab onPick={pick} onPhotograph={photograph} />}
          header={forms}
          bottomLeading={(addingText || !isComplete) && <OnTheWay addingText={addingText} />}
          onOpen={open}
          onShare={share}
          onDownload={download}
        />
      )}
      <DocumentDropOverlay isDragOver={isDragOver} topInset={headerInset} />
      <ShownDocument
        documents={documents}
        documentId={shownId}
        isOfTreatment={isOfTreatment}
        onChange={show}
        onDownload={download}
      />
      <ShownFilledForm patientId={patientId} />
      <SkippedFilesLayer {...skipped} />
      {camera}
    </View>
  );
}

/** Says that documents are being added, or haven't all reached this device yet. */
function OnTheWay({ addingText }: { addingText: string | undefined }) {
  // Waiting means offline with nothing being added, and then no spinner turns. Files being added
  // show one even offline. The hook comes first in the condition because it has to run on every
  // render.
  const isWaiting = useValue(isTrulyOffline$) && !addingText;
  return (
    <View className="min-w-0 shrink flex-row items-center gap-2">
      {!isWaiting && <Spinner />}
      <Text numberOfLines={1} className="shrink text-typography-600 text-xs">
        {addingText ?? (isWaiting ? 'تصل بقية الوثائق حين يعود الاتصال' : 'تصل بقية الوثائق')}
      </Text>
    </View>
  );
}
