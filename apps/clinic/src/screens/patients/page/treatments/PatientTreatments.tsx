/*
 * Shows a patient's treatments as a list and coordinates what can be done with them. Rows, filters
 * and lab work come from one hook, rights and money from others, and the row menu is built from
 * these. An action on a row first records which treatment it concerns and then opens the matching
 * form, which is loaded when first wanted. Select mode swaps the toolbar, collects ids and hands
 * the chosen treatments to the discount form; applying the discount ends the mode.
 */
import { Suspense, useCallback, useMemo, useRef, useState } from 'react';
import type { View } from 'react-native';
import { useLazyLayer } from '#/components/layers/useLazyLayer';
import { lazyPart } from '#/components/lazyPart';
import { InitialSyncIndicator } from '#/components/lists/InitialSyncIndicator';
import { PageList } from '#/components/lists/PageList';
import { useKeptState } from '#/components/lists/useKeptState';
import { RefusedOnce } from '#/components/permissions/refusedOnce';
import { useIsTouch } from '#/components/viewport';
import { useSystemStatus } from '#/library/data/liveQueries';
import { useListSearchTracking } from '#/library/lists/usage/useListSearchTracking';
import type { LabWorkRow } from '#/records/labs/labWorkQueries';
import { usePatientId } from '#/records/patients/PatientIdProvider';
import type { TreatmentRecord } from '#/records/treatments/form/treatmentRecord';
import { type PatientTreatmentRow, toTreatmentRecord } from '#/records/treatments/list/patientTreatmentRow';
import { useChangeTreatmentStatus } from '#/records/treatments/status/useChangeTreatmentStatus';
import { useIsOwnDoctor } from '#/records/treatments/treatmentAbilities';
import { toggled } from '#/utils/toggled';
import { PATIENT_TREATMENTS_LIST } from './filters/usePatientTreatmentsFilters';
import { NoTreatments } from './NoTreatments';
import { PatientTreatmentItem } from './PatientTreatmentItem';
import { SelectModeToolbar } from './SelectModeToolbar';
import { TreatmentsFab } from './TreatmentsFab';
import { TreatmentsToolbar } from './TreatmentsToolbar';
import { usePatientTreatments } from './usePatientTreatments';
import { useTreatmentMenu } from './useTreatmentMenu';
import { useTreatmentMoney } from './useTreatmentMoney';
import { useTreatmentRowRights } from './useTreatmentRowRights';

/**
 * The forms are loaded on demand to keep them out of the page's first load. Their modules export
 * by name, while a lazy part expects a `default`, hence the mapping.
 */
const TreatmentRecordFormLayer = lazyPart(async () => ({
  default: (await import('#/records/treatments/form/TreatmentRecordFormLayer')).TreatmentRecordFormLayer,
}));
const TreatmentLabWorkRecordForm = lazyPart(async () => ({
  default: (await import('#/records/labs/TreatmentLabWorkRecordForm')).TreatmentLabWorkRecordForm,
}));
const TreatmentPaymentLayer = lazyPart(async () => ({
  default: (await import('#/records/payments/payment/TreatmentPaymentLayer')).TreatmentPaymentLayer,
}));
const DiscountFormLayer = lazyPart(async () => ({
  default: (await import('./DiscountFormLayer')).DiscountFormLayer,
}));

const keyOf = ({ id }: PatientTreatmentRow) => id;
/**
 * One shared array for treatments without lab work. A new `[]` per render would defeat the
 * memoization of `PatientTreatmentItem`.
 */
const NO_ROWS: readonly LabWorkRow[] = [];
const NONE: ReadonlySet<string> = new Set();

/** A patient's treatments, with the forms that add and change them. */
export function PatientTreatments() {
  const patientId = usePatientId();
  const isTouch = useIsTouch();
  // Contains the patient's id, so that the place in the list and the opened lab work are kept
  // separately for each patient.
  const placeKey = `${PATIENT_TREATMENTS_LIST}:${patientId}`;
  const { treatments, labWork, searchText, setSearchText, shown, isNarrowed, isCompletelyEmpty, clear } =
    usePatientTreatments(patientId, placeKey);
  // The term that belongs to the rows shown, which the items receive. The toolbar gets
  // `searchText`, the text being typed, instead.
  const { searchTerm } = shown;
  const { isFirstSyncCompleted: isSynced } = useSystemStatus();
  const { trackResultOpened } = useListSearchTracking(PATIENT_TREATMENTS_LIST, searchText);
  const rights = useTreatmentRowRights();
  const isOwn = useIsOwnDoctor();
  const changeStatus = useChangeTreatmentStatus();
  const { paymentOf, deletionOf, convertOverpayment, payment } = useTreatmentMoney(patientId, rights);

  const form = useLazyLayer();
  // The values of the treatment being edited; undefined means that the form adds a new one.
  const [edited, setEdited] = useState<TreatmentRecord>();
  const addButton = useRef<View>(null);
  const { open: openForm } = form;
  const edit = useCallback(
    (treatment?: PatientTreatmentRow) => {
      // Set on each opening, also to undefined, so that adding after an edit doesn't start with
      // the previous treatment's values.
      setEdited(treatment && toTreatmentRecord(treatment));
      openForm();
    },
    [openForm],
  );
  // Drops whatever the caller passes, such as a press event, which `edit` would otherwise take for
  // a treatment.
  const add = useCallback(() => edit(), [edit]);

  const labWorkForm = useLazyLayer();
  // The treatment is needed even for new lab work, as the form shows its service and tooth count.
  // A null `row` stands for a new item.
  const [editedLabWork, setEditedLabWork] = useState<{ treatment: PatientTreatmentRow; row: LabWorkRow | null }>();
  // Ids of treatments whose lab work is open, kept under the patient's key.
  const [shownLabWork, setShownLabWork] = useKeptState<ReadonlySet<string>>(`${placeKey}:lab-work`, NONE);
  const toggleLabWork = useCallback((id: string) => setShownLabWork((ids) => toggled(ids, id)), [setShownLabWork]);
  const { open: openLabWorkForm } = labWorkForm;
  // The default for `row` lets the menu order new lab work with the treatment alone, while the
  // list of lab work passes the item to edit.
  const editLabWork = useCallback(
    (treatment: PatientTreatmentRow, row: LabWorkRow | null = null) => {
      setEditedLabWork({ treatment, row });
      openLabWorkForm();
    },
    [openLabWorkForm],
  );

  const [isSelecting, setSelectMode] = useState(false);
  // Ids rather than rows, so that a selection stays valid when the rows are read again with new
  // values.
  const [selected, setSelected] = useState<ReadonlySet<string>>(new Set());
  const select = useCallback(({ id }: PatientTreatmentRow) => setSelected((ids) => toggled(ids, id)), []);
  // Only treatments still in the list count. With `a` and `b` selected and a list of `b` and `c`,
  // just `b` is chosen, so the discount can't touch a row that has left the list.
  const chosen = useMemo(() => treatments.filter(({ id }) => selected.has(id)), [treatments, selected]);
  const discount = useLazyLayer();
  // Shared by the toolbar, which holds the button, and the discount form, which returns the focus
  // to it.
  const discountButton = useRef<View>(null);

  // Starts with just the treatment whose menu was used and replaces an earlier selection, so
  // leaving select mode doesn't need to clear it.
  const startSelecting = useCallback(({ id }: PatientTreatmentRow) => {
    setSelected(new Set([id]));
    setSelectMode(true);
  }, []);

  const menu = useTreatmentMenu({
    rights,
    paymentOf,
    deletionOf,
    onEdit: edit,
    onOrderLabWork: editLabWork,
    onSelect: startSelecting,
  });
  // If no treatment has a menu entry, the rows get no menu at all. As soon as one has, all rows
  // get the function, including those for which it returns an empty list.
  const hasMenus = useMemo(() => treatments.some((treatment) => menu(treatment).length > 0), [treatments, menu]);

  // Whatever a row shows beyond its own data must be among the dependencies, or rows would keep
  // showing an old selection or old lab work.
  const renderItem = useCallback(
    ({ item, index }: { item: PatientTreatmentRow; index: number }) => {
      // Rights depend on the doctor assigned to the treatment, so they are asked for per row.
      // Without the right to edit, the item gets no handler for the status. `isSelected` is
      // undefined outside select mode, which differs from false, a row that could be selected but
      // isn't.
      const { id, assigned_organization_member_id: doctorId } = item;
      return (
        <PatientTreatmentItem
          patientId={patientId}
          treatment={item}
          index={index}
          searchTerm={searchTerm}
          onOpen={trackResultOpened}
          onStatusChange={rights.canEdit(doctorId) ? changeStatus : undefined}
          onConvertOverpayment={convertOverpayment}
          menu={hasMenus ? menu : undefined}
          isSelected={isSelecting ? selected.has(id) : undefined}
          onSelectToggle={select}
          labWorkRows={labWork.get(id) ?? NO_ROWS}
          isLabWorkShown={shownLabWork.has(id)}
          onLabWorkToggle={toggleLabWork}
          onLabWorkEdit={editLabWork}
          canEditLabWork={rights.canEditLabWork(doctorId)}
        />
      );
    },
    [
      patientId,
      searchTerm,
      trackResultOpened,
      rights,
      changeStatus,
      convertOverpayment,
      menu,
      hasMenus,
      isSelecting,
      selected,
      select,
      labWork,
      shownLabWork,
      toggleLabWork,
      editLabWork,
    ],
  );

  // While selecting, the toolbar for the selection takes the place of search and filters. A
  // completely empty list has no toolbar, since the empty state offers to add the first treatment.
  const toolbar = isSelecting ? (
    <SelectModeToolbar
      setSelectMode={setSelectMode}
      selectedTreatments={chosen}
      discountRef={discountButton}
      onDiscount={discount.open}
    />
  ) : (
    !isCompletelyEmpty && (
      <TreatmentsToolbar
        patientId={patientId}
        searchText={searchText}
        onSearch={setSearchText}
        treatments={treatments}
        filters={shown.filters}
        onAdd={add}
      />
    )
  );

  // The sync indicator appears just beside existing rows, because `NoTreatments` reports the sync
  // when there are none. Forms are mounted once wanted and then follow `isOpen`; the ones for lab
  // work and payments also wait for their treatment. The null fallback leaves the list in place
  // while a form loads. After adding on a touch device the focus returns to the floating button,
  // but after an edit it doesn't, as the form wasn't opened from there. `listKey` is text, so
  // equal filters give an equal key even if their object is new.
  return (
    <RefusedOnce>
      <PageList
        rows={treatments}
        keyOf={keyOf}
        renderItem={renderItem}
        estimatedItemSize={56}
        toolbar={toolbar}
        placeKey={placeKey}
        listKey={JSON.stringify([shown.filters, searchTerm])}
        ListEmptyComponent={<NoTreatments isFiltered={isNarrowed} onClearFilters={clear} onAdd={add} />}
        testID="patient-treatments"
      />
      {!isSynced && treatments.length > 0 && <InitialSyncIndicator name="المعالجات" />}
      {isTouch && !isCompletelyEmpty && !isSelecting && <TreatmentsFab onAdd={add} addRef={addButton} />}
      <Suspense fallback={null}>
        {form.isWanted && (
          <TreatmentRecordFormLayer
            patientId={patientId}
            isOpen={form.isOpen}
            onClose={form.close}
            finalFocusRef={isTouch && !edited ? addButton : undefined}
            initialValues={edited}
          />
        )}
        {labWorkForm.isWanted && editedLabWork && (
          <TreatmentLabWorkRecordForm
            patientId={patientId}
            treatmentId={editedLabWork.treatment.id}
            service={editedLabWork.treatment.treatment_type_name}
            isOwnTreatment={isOwn(editedLabWork.treatment.assigned_organization_member_id)}
            toothCount={editedLabWork.treatment.tooth_ids.length}
            editingRow={editedLabWork.row}
            isOpen={labWorkForm.isOpen}
            onClose={labWorkForm.close}
          />
        )}
        {payment.isWanted && payment.treatment && (
          <TreatmentPaymentLayer
            patientId={patientId}
            treatmentId={payment.treatment.id}
            service={payment.treatment.treatment_type_name}
            currency={payment.treatment.currency}
            isOpen={payment.isOpen}
            onClose={payment.close}
          />
        )}
        {discount.isWanted && (
          <DiscountFormLayer
            patientId={patientId}
            treatments={chosen}
            isOpen={discount.isOpen}
            onClose={discount.close}
            onApplied={() => setSelectMode(false)}
            finalFocusRef={discountButton}
          />
        )}
      </Suspense>
    </RefusedOnce>
  );
}
