/*
 * Shows a patient's appointments as a live list grouped by day, from which they can be counted,
 * exported, added and edited. The outer component runs the query and renders the inner one once
 * there is data, so the inner one can rely on having rows, if only an empty array. The inner one
 * turns the rows into headings and items and settles what the viewer may do with each. One lazily
 * loaded form serves both adding and editing: `opened` holds the appointment being edited, and is
 * undefined while a new one is added from the preset.
 */
import type { Ability } from '@quorvelane/domain/permissions';
import Plus from 'lucide-react-native/icons/plus';
import { Suspense, useCallback, useMemo, useRef, useState } from 'react';
import { View } from 'react-native';
import { ButtonIcon, ButtonText } from '#/components/Button';
import { ExportMenuButton } from '#/components/export/ExportMenuButton';
import { BottomSheetFab } from '#/components/floating/MultipleFab';
import { useLazyLayer } from '#/components/layers/useLazyLayer';
import { lazyPart } from '#/components/lazyPart';
import { InitialSyncIndicator } from '#/components/lists/InitialSyncIndicator';
import { PageList } from '#/components/lists/PageList';
import { useIsReadWhole } from '#/components/lists/useIsReadWhole';
import { ProtectedButton } from '#/components/permissions/ProtectedButton';
import { Text } from '#/components/Text';
import { useIsTouch } from '#/components/viewport';
import { useLiveQuery, useSystem, useSystemStatus } from '#/library/data/liveQueries';
import { fetchAllDatabaseListRows } from '#/library/export/fetchAllRows';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useCan } from '#/library/permissions/useCan';
import { useUser } from '#/library/user/userContext';
import { readPatientName } from '#/records/patients/filters/patientNamesQueries';
import { usePatientId } from '#/records/patients/PatientIdProvider';
import { PatientTabToolbar } from '#/records/patients/PatientTabToolbar';
import { OnlyOwnNote } from '#/records/team/OnlyOwnNote';
import { usePartRemark } from '#/records/team/usePartRemark';
import { useToothNumberingSystem } from '#/records/teeth/useToothNumberingSystem';
import { useImpliedTreatmentId } from '#/records/treatments/impliedContext';
import { sayCount } from '#/utils/sayCount';
import { ADD_APPOINTMENTS } from '../appointmentAbilities';
import { createBuildPatientAppointmentsQuery } from './createBuildPatientAppointmentsQuery';
import { DayHeading } from './DayHeading';
import { NoAppointments } from './NoAppointments';
import { PatientAppointmentItem } from './PatientAppointmentItem';
import {
  keyOfEntry,
  type PatientAppointmentEntry,
  type PatientAppointmentListRow,
  type PatientAppointmentQueryRow,
  toPatientAppointmentEntries,
} from './patientAppointmentList';
import { patientAppointmentsExportConfig } from './patientAppointmentsExportConfig';
import { useAssignableAppointmentDoctor } from './useAssignableAppointmentDoctor';
import { useCurrentMemberId } from './useCurrentMemberId';
import { useImpliedTreatmentAssignee } from './useImpliedTreatmentAssignee';

/**
 * The form's module is imported only when the layer first renders, which `form.isWanted` holds
 * back until somebody opens it. The wrapper is needed because the module exports the component by
 * name, while a lazy component is read from `default`.
 */
const AppointmentRecordFormLayer = lazyPart(async () => ({
  default: (await import('../form/AppointmentRecordFormLayer')).AppointmentRecordFormLayer,
}));

const ADD_LABEL = 'إضافة موعد';
/**
 * The Arabic forms for one and two contain the number in words. `few` goes with 3 to 10 and `many`
 * with 11 to 99. Zero needs no form, because the toolbar with the count is left out of an empty
 * list.
 */
const WORDS = { one: 'موعد واحد', two: 'موعدان', few: 'مواعيد', many: 'موعدًا', other: 'موعد' };

/**
 * Has the same keys as `OTHERS`, so that a row can choose the whole set by ownership and then read
 * `cancel` from it. With `satisfies`, the entries are checked as abilities and the keys stay known
 * to the compiler.
 */
const OWN = {
  edit: { on: 'own_appointments', action: 'edit' },
  cancel: { on: 'own_appointments', action: 'cancel_or_restore' },
} satisfies Record<string, Ability>;
const OTHERS = {
  edit: { on: 'non_own_appointments', action: 'edit' },
  cancel: { on: 'non_own_appointments', action: 'cancel_or_restore' },
} satisfies Record<string, Ability>;

/**
 * Tells the headings apart both for the list and for the count, which must leave them out.
 */
const isHeading = ({ type }: PatientAppointmentEntry) => type === 'header';
const typeOf = ({ type }: PatientAppointmentEntry) => (type === 'header' ? 'sectionHeader' : 'row');

/** All appointments of a patient; on a treatment's page, those for that treatment. */
export function PatientAppointments() {
  const patientId = usePatientId();
  const treatmentId = useImpliedTreatmentId();
  // Read here once, so that not every row suspends for it.
  useToothNumberingSystem();
  const build = createBuildPatientAppointmentsQuery(patientId, treatmentId);
  const { data, error, refresh } = useLiveQuery(build, 'patient:appointments');
  // Data is looked at before the error, so an error that arrives while there are rows doesn't take
  // the list away. It is thrown only when there is nothing to show.
  if (data) return <Appointments {...{ patientId, treatmentId, data, refresh }} />;
  if (error) throw error;
  // Not by Suspense: React would show its fallback for 300 ms, though the rows are there after a few.
  return null;
}

type Props = {
  patientId: string;
  treatmentId?: string;
  data: readonly PatientAppointmentQueryRow[];
  refresh: () => Promise<void>;
};

function Appointments({ patientId, treatmentId, data, refresh }: Props) {
  const { userId } = useUser();
  // Only the export needs these: it reads its rows by a query of its own instead of taking `data`.
  const { db, dialect, dbHelpers } = useSystem();
  // Tells an empty list from one that may still fill. `NoAppointments` receives it as
  // `isComplete`, and a list that has rows shows the sync indicator below it for as long as this
  // is false.
  const isWhole = useIsReadWhole(useSystemStatus().isFirstSyncCompleted, refresh);
  // `toPatientAppointmentEntries` takes no zone but formats in the local one. `timeZone` therefore
  // serves only to make the memo below run again when the zone changes.
  const { timeZone, numberFormatter } = useLocale();
  const isTouch = useIsTouch();

  const memberId = useCurrentMemberId();
  // biome-ignore lint/correctness/useExhaustiveDependencies: the days begin at this zone's midnight
  const entries = useMemo(() => toPatientAppointmentEntries(data), [data, timeZone]);
  // Headings don't count: three appointments on two days make five entries and a count of 3. Rows
  // without a start are not among the entries, so the list can be empty although `data` is not.
  const count = entries.filter((entry) => !isHeading(entry)).length;
  const isEmpty = count === 0;

  const remarks = usePartRemark('appointments');
  // Governs the floating button and the one in the empty list. The toolbar's button is given the
  // ability and checks it by itself.
  const { ok: canAdd } = useCan(ADD_APPOINTMENTS);
  const { ok: canEditOwn } = useCan(OWN.edit);
  const { ok: canEditOthers } = useCan(OTHERS.edit);
  // Found in two steps: the treatment's doctor is looked up, then dropped to null if the viewer
  // may not book for them. The form then starts without a doctor.
  const doctorId = useAssignableAppointmentDoctor(useImpliedTreatmentAssignee(treatmentId));

  const form = useLazyLayer();
  // Taken out of `form` so that the callbacks below depend on this function alone and not on the
  // object around it.
  const { open: openForm } = form;
  const addButton = useRef<View>(null);
  // Keeps the whole row and not just its id, because a deleted appointment could no longer be
  // found in `data` while its form is open.
  const [opened, setOpened] = useState<PatientAppointmentQueryRow>();
  // Called without an appointment, it also clears the one opened before. Otherwise the form for a
  // new appointment would start with the values of the last one edited.
  const open = useCallback(
    (appointment?: PatientAppointmentListRow) => {
      setOpened(appointment);
      openForm();
    },
    [openForm],
  );
  // Drops its arguments. If `open` itself were the press handler, it would take the press event
  // for an appointment.
  const add = useCallback(() => open(), [open]);
  // The open form follows colleagues' changes. An appointment that they delete stays there as it was last.
  const current = opened && data.find(({ id }) => id === opened.id);
  // Setting state while rendering makes React render again at once, before the children see the
  // outdated row. It ends there, since the next pass finds the same object in the same `data`. The
  // list's items are copies of the query's rows, so one that is opened is exchanged for the
  // query's own row here.
  if (current && current !== opened) setOpened(current);
  // Remains the same object until the patient, the treatment or the doctor changes, so that other
  // renders don't hand new initial values to the form. What isn't known is null, not undefined.
  const preset = useMemo(
    () => ({
      patient_profile_id: patientId,
      treatment_id: treatmentId ?? null,
      assigned_organization_member_id: doctorId,
    }),
    [patientId, treatmentId, doctorId],
  );

  // Depends on `entries` because a row's spacing follows from its neighbours, which can change
  // while the row itself does not.
  const renderItem = useCallback(
    ({ item, index }: { item: PatientAppointmentEntry; index: number }) => {
      if (item.type === 'header') return <DayHeading date={item.date} />;
      // Compares user ids, not memberships. An appointment without a doctor has null here and is
      // treated as somebody else's.
      const isOwn = item.assigned_doctor_user_id === userId;
      const canEdit = isOwn ? canEditOwn : canEditOthers;
      // Undefined before the first entry and after the last one. In heading, A, B, heading, C, the
      // rows A and C get the wider space above as they follow a heading. B and C get space below,
      // since no item comes after them.
      const [before, after] = [entries[index - 1], entries[index + 1]];
      return (
        <View className={`px-2 ${before?.type === 'header' ? 'pt-2' : 'pt-1'} ${after?.type === 'item' ? '' : 'pb-2'}`}>
          <PatientAppointmentItem
            appointment={item}
            onOpen={open}
            hasMenu={canEdit}
            cancelOrRestoreAbility={(isOwn ? OWN : OTHERS).cancel}
            changedByMemberId={memberId}
          />
        </View>
      );
    },
    [entries, userId, canEditOwn, canEditOthers, open, memberId],
  );

  // False for an empty list, so the export button inside can state `isEmpty={false}` outright.
  const toolbar = !isEmpty && (
    <>
      <PatientTabToolbar className="py-1.5">
        <Text className="me-auto text-sm text-typography-600" testID="appointment-count">
          {sayCount(count, WORDS, numberFormatter.format)}
        </Text>
        <ExportMenuButton
          config={patientAppointmentsExportConfig}
          filters={{}}
          whose={readPatientName(patientId)}
          remarks={remarks}
          fetchRows={(toItem, steps) =>
            fetchAllDatabaseListRows({
              table: 'patient_appointments',
              buildQuery: createBuildPatientAppointmentsQuery(patientId),
              db,
              dialect,
              dbHelpers,
              toItem,
              ...steps,
            })
          }
          isEmpty={false}
        />
        {!isTouch && (
          <ProtectedButton ability={ADD_APPOINTMENTS} size="sm" onPress={add} testID="add-appointment-button">
            <ButtonIcon as={Plus} />
            <ButtonText>{ADD_LABEL}</ButtonText>
          </ProtectedButton>
        )}
      </PatientTabToolbar>
      <OnlyOwnNote work="appointments" />
    </>
  );

  // An empty list has neither toolbar nor floating button, because `NoAppointments` offers the
  // adding itself. The place key contains the treatment, which keeps a patient's full list apart
  // from the list of one treatment. The form hides the patient field in every case and the
  // treatment field only where the page implies a treatment. After adding on a touch screen, focus
  // is sent to the floating button; after editing, no target is given.
  return (
    <>
      <PageList
        rows={entries}
        keyOf={keyOfEntry}
        renderItem={renderItem}
        getItemType={typeOf}
        isHeading={isHeading}
        estimatedItemSize={60}
        toolbar={toolbar}
        placeKey={`patient-appointments:${patientId}:${treatmentId ?? ''}`}
        ListEmptyComponent={
          <NoAppointments isOfTreatment={Boolean(treatmentId)} isComplete={isWhole} onAdd={canAdd ? add : undefined} />
        }
        testID="patient-appointments"
      />
      {!isWhole && !isEmpty && <InitialSyncIndicator name="المواعيد" />}
      {isTouch && canAdd && !isEmpty && (
        <BottomSheetFab
          ref={addButton}
          icon={Plus}
          label={ADD_LABEL}
          placement="bottom left"
          onPress={add}
          testID="add-appointment-button"
        />
      )}
      <Suspense fallback={null}>
        {form.isWanted && (
          <AppointmentRecordFormLayer
            isConfirmed
            isOpen={form.isOpen}
            onClose={form.close}
            finalFocusRef={isTouch && !opened ? addButton : undefined}
            initialValues={opened ?? preset}
            readOnlyFields={{ patient_profile_id: 'hidden', ...(treatmentId && { treatment_id: 'hidden' }) }}
          />
        )}
      </Suspense>
    </>
  );
}
