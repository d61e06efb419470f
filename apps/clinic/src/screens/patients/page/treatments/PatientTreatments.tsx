import BadgePercent from 'lucide-react-native/icons/badge-percent';
import Banknote from 'lucide-react-native/icons/banknote';
import Pencil from 'lucide-react-native/icons/pencil';
import Plus from 'lucide-react-native/icons/plus';
import { Suspense, useCallback, useDeferredValue, useMemo, useRef, useState } from 'react';
import type { View } from 'react-native';
import type { FabRegistration } from '../../../../components/floating/FabProvider';
import { MultipleFab } from '../../../../components/floating/MultipleFab';
import type { MenuAction } from '../../../../components/layers/ActionsMenu';
import { useLazyLayer } from '../../../../components/layers/useLazyLayer';
import { lazyPart } from '../../../../components/lazyPart';
import { InitialSyncIndicator } from '../../../../components/lists/InitialSyncIndicator';
import { PageList } from '../../../../components/lists/PageList';
import { useKeptState } from '../../../../components/lists/useKeptState';
import { useIsTouch } from '../../../../components/viewport';
import { useLiveSuspenseQuery, useStartLiveQuery, useSystemStatus } from '../../../../library/data/liveQueries';
import { useIsCompletelyEmpty } from '../../../../library/lists/paging/useIsCompletelyEmpty';
import { useListSearchTracking } from '../../../../library/lists/usage/useListSearchTracking';
import { useCan } from '../../../../library/permissions/useCan';
import { DentalProthesis } from '../../../../records/labs/DentalProthesis';
import { createBuildPatientLabWorkQuery, type LabWorkRow } from '../../../../records/labs/labWorkQueries';
import { ADD_LAB_WORK_LABEL } from '../../../../records/labs/TreatmentLabWorkList';
import { usePatientId } from '../../../../records/patients/PatientIdProvider';
import { usePatientQuickPayment } from '../../../../records/payments/PatientQuickPaymentProvider';
import { ADD_PAYMENTS, TAKE_PAYMENT_FAB_CLASS, TAKE_PAYMENT_LABEL } from '../../../../records/payments/takePayment';
import type { TreatmentRecord } from '../../../../records/treatments/form/treatmentRecord';
import { createBuildPatientTreatmentsQuery } from '../../../../records/treatments/list/createBuildPatientTreatmentsQuery';
import {
  decodeTreatmentRow,
  type PatientTreatmentRow,
  toTreatmentRecord,
} from '../../../../records/treatments/list/patientTreatmentRow';
import { useTreatmentViewer } from '../../../../records/treatments/list/useTreatmentViewer';
import { useChangeTreatmentStatus } from '../../../../records/treatments/status/useChangeTreatmentStatus';
import { ADD_TREATMENT_LABEL, ADD_TREATMENTS, useIsOwnDoctor } from '../../../../records/treatments/treatmentAbilities';
import { PATIENT_TREATMENTS_LIST, usePatientTreatmentsFilters } from './filters/usePatientTreatmentsFilters';
import { NoTreatments } from './NoTreatments';
import { PatientTreatmentItem } from './PatientTreatmentItem';
import { SelectModeToolbar } from './SelectModeToolbar';
import { TreatmentsToolbar } from './TreatmentsToolbar';
import { useTreatmentMoney } from './useTreatmentMoney';
import { useTreatmentRowRights } from './useTreatmentRowRights';

const TreatmentRecordFormLayer = lazyPart(async () => ({
  default: (await import('../../../../records/treatments/form/TreatmentRecordFormLayer')).TreatmentRecordFormLayer,
}));
const TreatmentLabWorkRecordForm = lazyPart(async () => ({
  default: (await import('../../../../records/labs/TreatmentLabWorkRecordForm')).TreatmentLabWorkRecordForm,
}));
const TreatmentPaymentLayer = lazyPart(async () => ({
  default: (await import('../../../../records/payments/payment/TreatmentPaymentLayer')).TreatmentPaymentLayer,
}));
const DiscountFormLayer = lazyPart(async () => ({
  default: (await import('./DiscountFormLayer')).DiscountFormLayer,
}));

const keyOf = ({ id }: PatientTreatmentRow) => id;
const NO_ROWS: readonly LabWorkRow[] = [];
const NONE: ReadonlySet<string> = new Set();

const toggled = (ids: ReadonlySet<string>, id: string): ReadonlySet<string> => {
  const next = new Set(ids);
  if (!next.delete(id)) next.add(id);
  return next;
};

const groupByTreatment = (rows: readonly LabWorkRow[]) => {
  const byTreatment = new Map<string | null, LabWorkRow[]>();
  for (const row of rows) byTreatment.set(row.treatment_id, [...(byTreatment.get(row.treatment_id) ?? []), row]);
  return byTreatment;
};

/** What was done for a patient, and the way to record more. */
export function PatientTreatments() {
  const patientId = usePatientId();
  const isTouch = useIsTouch();
  const { filters, hasFilters, clearFilters } = usePatientTreatmentsFilters();
  const placeKey = `${PATIENT_TREATMENTS_LIST}:${patientId}`;
  const [searchText, setSearchText] = useKeptState(`${placeKey}:search`, '');
  const viewer = useTreatmentViewer();
  const { isFirstSyncCompleted: isSynced } = useSystemStatus();
  // What was found before stays until the next is there.
  const [shownFilters, searchTerm] = [useDeferredValue(filters), useDeferredValue(searchText)];
  const build = useMemo(
    () => createBuildPatientTreatmentsQuery(patientId, shownFilters, searchTerm, viewer),
    [patientId, shownFilters, searchTerm, viewer],
  );
  const buildLabWork = useMemo(() => createBuildPatientLabWorkQuery(patientId), [patientId]);
  useStartLiveQuery(buildLabWork, 'patient:lab-work');
  const { data } = useLiveSuspenseQuery(build, 'patient:treatments');
  const treatments = useMemo(() => data.map(decodeTreatmentRow), [data]);
  const { data: labWorkRows } = useLiveSuspenseQuery(buildLabWork, 'patient:lab-work');
  const labWork = useMemo(() => groupByTreatment(labWorkRows), [labWorkRows]);
  const isNarrowed = hasFilters || searchText !== '';
  const isCompletelyEmpty = useIsCompletelyEmpty({
    isLoading: shownFilters !== filters || searchTerm !== searchText,
    rowCount: treatments.length,
    hasActiveFilters: isNarrowed,
    initial: treatments.length === 0,
  });
  const { trackResultOpened } = useListSearchTracking(PATIENT_TREATMENTS_LIST, searchText);

  const { ok: canAdd } = useCan(ADD_TREATMENTS);
  const rights = useTreatmentRowRights();
  const isOwn = useIsOwnDoctor();
  const changeStatus = useChangeTreatmentStatus();
  const { ok: canPay } = useCan(ADD_PAYMENTS);
  const quickPayment = usePatientQuickPayment();
  const { paymentOf, deletionOf, convertOverpayment, payment } = useTreatmentMoney(patientId, rights);

  const form = useLazyLayer();
  const [edited, setEdited] = useState<TreatmentRecord>();
  const addButton = useRef<View>(null);
  const { open: openForm } = form;
  const edit = useCallback(
    (treatment?: PatientTreatmentRow) => {
      setEdited(treatment && toTreatmentRecord(treatment));
      openForm();
    },
    [openForm],
  );
  const add = useCallback(() => edit(), [edit]);

  const labWorkForm = useLazyLayer();
  const [ordered, setOrdered] = useState<{ treatment: PatientTreatmentRow; row: LabWorkRow | null }>();
  const [openLabWork, setOpenLabWork] = useKeptState<ReadonlySet<string>>(`${placeKey}:lab-work`, NONE);
  const toggleLabWork = useCallback((id: string) => setOpenLabWork((ids) => toggled(ids, id)), [setOpenLabWork]);
  const { open: openLabWorkForm } = labWorkForm;
  const editLabWork = useCallback(
    (treatment: PatientTreatmentRow, row: LabWorkRow | null = null) => {
      setOrdered({ treatment, row });
      openLabWorkForm();
    },
    [openLabWorkForm],
  );

  const [isSelecting, setSelectMode] = useState(false);
  const [selected, setSelected] = useState<ReadonlySet<string>>(new Set());
  const select = useCallback(({ id }: PatientTreatmentRow) => setSelected((ids) => toggled(ids, id)), []);
  const chosen = useMemo(() => treatments.filter(({ id }) => selected.has(id)), [treatments, selected]);
  const discount = useLazyLayer();
  const discountButton = useRef<View>(null);

  const menu = useCallback(
    (treatment: PatientTreatmentRow): MenuAction[] => {
      const { id, amount, assigned_organization_member_id: doctorId } = treatment;
      const startSelecting = () => {
        setSelected(new Set([id]));
        setSelectMode(true);
      };
      return [
        ...paymentOf(treatment),
        ...(rights.canEdit(doctorId)
          ? [
              {
                id: 'edit',
                label: 'تعديل المعالجة',
                icon: Pencil,
                iconWrapperClassName: 'rtl:-scale-x-100',
                onPress: () => edit(treatment),
              },
            ]
          : []),
        ...(rights.canAddLabWork(doctorId)
          ? [
              {
                id: 'lab-work',
                label: ADD_LAB_WORK_LABEL,
                icon: DentalProthesis,
                onPress: () => editLabWork(treatment),
              },
            ]
          : []),
        ...(amount && rights.canDiscount(doctorId)
          ? [{ id: 'select', label: 'اختيار معالجات لخصم', icon: BadgePercent, onPress: startSelecting }]
          : []),
        ...deletionOf(treatment),
      ];
    },
    [rights, edit, editLabWork, paymentOf, deletionOf],
  );
  const hasMenus = useMemo(() => treatments.some((treatment) => menu(treatment).length > 0), [treatments, menu]);

  const renderItem = useCallback(
    ({ item, index }: { item: PatientTreatmentRow; index: number }) => {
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
          isLabWorkShown={openLabWork.has(id)}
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
      openLabWork,
      toggleLabWork,
      editLabWork,
    ],
  );

  const clear = () => {
    setSearchText('');
    clearFilters();
  };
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
        filters={shownFilters}
        onAdd={add}
      />
    )
  );

  const addFab: FabRegistration | undefined = canAdd
    ? {
        ref: addButton,
        icon: Plus,
        label: ADD_TREATMENT_LABEL,
        placement: 'bottom left',
        onPress: add,
        testID: 'add-treatment-button',
      }
    : undefined;
  const payFab: FabRegistration | undefined = canPay
    ? {
        icon: Banknote,
        label: TAKE_PAYMENT_LABEL,
        placement: 'bottom left',
        onPress: quickPayment.open,
        testID: 'take-payment-button',
      }
    : undefined;
  const primaryFab = addFab ?? (payFab && { ...payFab, className: TAKE_PAYMENT_FAB_CLASS });

  return (
    <>
      <PageList
        rows={treatments}
        keyOf={keyOf}
        renderItem={renderItem}
        estimatedItemSize={56}
        toolbar={toolbar}
        placeKey={placeKey}
        listKey={JSON.stringify([shownFilters, searchTerm])}
        ListEmptyComponent={<NoTreatments isFiltered={isNarrowed} onClearFilters={clear} onAdd={add} />}
        testID="patient-treatments"
      />
      {!isSynced && treatments.length > 0 && <InitialSyncIndicator name="المعالجات" />}
      {isTouch && primaryFab && !isCompletelyEmpty && !isSelecting && (
        <MultipleFab primary={primaryFab} secondary1={addFab && payFab} />
      )}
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
        {labWorkForm.isWanted && ordered && (
          <TreatmentLabWorkRecordForm
            treatmentId={ordered.treatment.id}
            isOwnTreatment={isOwn(ordered.treatment.assigned_organization_member_id)}
            toothCount={ordered.treatment.tooth_ids.length}
            editingRow={ordered.row}
            isOpen={labWorkForm.isOpen}
            onClose={labWorkForm.close}
          />
        )}
        {payment.isWanted && payment.treatment && (
          <TreatmentPaymentLayer
            patientId={patientId}
            treatmentId={payment.treatment.id}
            currency={payment.treatment.currency}
            isOpen={payment.isOpen}
            onClose={payment.close}
          />
        )}
        {discount.isWanted && (
          <DiscountFormLayer
            treatments={chosen}
            isOpen={discount.isOpen}
            onClose={discount.close}
            onApplied={() => setSelectMode(false)}
            finalFocusRef={discountButton}
          />
        )}
      </Suspense>
    </>
  );
}
