import { LegendList } from '@legendapp/list/react-native';
import Pencil from 'lucide-react-native/icons/pencil';
import Plus from 'lucide-react-native/icons/plus';
import { type ReactElement, Suspense, useCallback, useMemo, useRef, useState } from 'react';
import type { View } from 'react-native';
import { ButtonIcon, ButtonText } from '../../../../components/Button';
import { FabPlaceholder } from '../../../../components/floating/FabPlaceholder';
import { BottomSheetFab } from '../../../../components/floating/MultipleFab';
import { useLazyLayer } from '../../../../components/layers/useLazyLayer';
import { lazyPart } from '../../../../components/lazyPart';
import { ProtectedButton } from '../../../../components/permissions/ProtectedButton';
import { SectionHeader } from '../../../../components/SectionHeader';
import { useIsTouch } from '../../../../components/viewport';
import { useLiveSuspenseQuery } from '../../../../library/data/liveQueries';
import { useCan } from '../../../../library/permissions/useCan';
import type { TreatmentRecord } from '../../../../records/treatments/form/treatmentRecord';
import { createBuildPatientTreatmentsQuery } from '../../../../records/treatments/list/createBuildPatientTreatmentsQuery';
import {
  decodeTreatmentRow,
  type PatientTreatmentRow,
  toTreatmentRecord,
} from '../../../../records/treatments/list/patientTreatmentRow';
import { EMPTY_PATIENT_TREATMENTS_FILTERS } from '../../../../records/treatments/list/patientTreatmentsFilters';
import { TreatmentListItem } from '../../../../records/treatments/list/TreatmentListItem';
import { useTreatmentViewer } from '../../../../records/treatments/list/useTreatmentViewer';
import { useChangeTreatmentStatus } from '../../../../records/treatments/status/useChangeTreatmentStatus';
import {
  ADD_TREATMENT_LABEL,
  ADD_TREATMENTS,
  useCanEditTreatment,
} from '../../../../records/treatments/treatmentAbilities';
import { NoTreatments } from './NoTreatments';

const TreatmentRecordFormLayer = lazyPart(async () => ({
  default: (await import('../../../../records/treatments/form/TreatmentRecordFormLayer')).TreatmentRecordFormLayer,
}));

const keyOf = ({ id }: PatientTreatmentRow) => id;

type Props = {
  patientId: string;
  /** Scrolls away with the list. */
  header: ReactElement;
};

/** What was done for a patient, and the way to record more. */
export function PatientTreatments({ patientId, header }: Props) {
  const isTouch = useIsTouch();
  const viewer = useTreatmentViewer();
  const build = useMemo(
    () => createBuildPatientTreatmentsQuery(patientId, EMPTY_PATIENT_TREATMENTS_FILTERS, '', viewer),
    [patientId, viewer],
  );
  const { data } = useLiveSuspenseQuery(build, 'patient:treatments');
  const treatments = useMemo(() => data.map(decodeTreatmentRow), [data]);
  const { ok: canAdd } = useCan(ADD_TREATMENTS);
  const canEdit = useCanEditTreatment();
  const changeStatus = useChangeTreatmentStatus();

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

  const menu = useCallback(
    (treatment: PatientTreatmentRow) =>
      canEdit(treatment.assigned_organization_member_id)
        ? [{ id: 'edit', label: 'تعديل المعالجة', icon: Pencil, onPress: () => edit(treatment) }]
        : [],
    [canEdit, edit],
  );
  const renderItem = useCallback(
    ({ item, index }: { item: PatientTreatmentRow; index: number }) => {
      const isEditable = canEdit(item.assigned_organization_member_id);
      return (
        <TreatmentListItem
          treatment={item}
          index={index}
          href={{
            pathname: '/patients/[patientId]/treatments/[treatmentId]',
            params: { patientId, treatmentId: item.id },
          }}
          menu={menu}
          onStatusChange={isEditable ? changeStatus : undefined}
        />
      );
    },
    [patientId, canEdit, menu, changeStatus],
  );

  return (
    <>
      <LegendList
        data={treatments}
        keyExtractor={keyOf}
        renderItem={renderItem}
        extraData={renderItem}
        estimatedItemSize={56}
        ListHeaderComponent={
          <>
            {header}
            {treatments.length > 0 && (
              <SectionHeader title="المعالجات">
                {!isTouch && (
                  <ProtectedButton ability={ADD_TREATMENTS} size="sm" onPress={add} testID="add-treatment-button">
                    <ButtonIcon as={Plus} />
                    <ButtonText>{ADD_TREATMENT_LABEL}</ButtonText>
                  </ProtectedButton>
                )}
              </SectionHeader>
            )}
          </>
        }
        ListEmptyComponent={<NoTreatments canAdd={canAdd} onAdd={add} />}
        ListFooterComponent={FabPlaceholder}
      />
      {isTouch && canAdd && treatments.length > 0 && (
        <BottomSheetFab
          ref={addButton}
          icon={Plus}
          label={ADD_TREATMENT_LABEL}
          placement="bottom left"
          onPress={add}
          testID="add-treatment-button"
        />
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
      </Suspense>
    </>
  );
}
