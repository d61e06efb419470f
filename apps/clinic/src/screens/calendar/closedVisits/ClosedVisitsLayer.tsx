/*
 * Shows what `closedVisits$` holds: members to whom other hours must be given, and visits to be
 * moved or cancelled. The state keeps only each visit's id, start and absent doctor, so a live
 * query reads the current rows, and those that no longer match what was remembered drop out by
 * themselves. Pressing an entry opens the hours editor or the appointment form; closing the layer
 * only sets `isOpen` to false.
 */
import { useValue } from '@legendapp/state/react';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { useMemo } from 'react';
import { Pressable, View } from 'react-native';
import { Button, ButtonText } from '#/components/Button';
import { ResponsiveLayer } from '#/components/layers/ResponsiveLayer';
import { WholeParts } from '#/components/lists/WholeParts';
import { PhoneNumber } from '#/components/phone/PhoneNumber';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { Text } from '#/components/Text';
import { parseJsonArray } from '#/library/data/dbHelpers';
import type { RowOf } from '#/library/data/LiveQuery';
import { useLiveQuery } from '#/library/data/liveQueries';
import { useLocale } from '#/library/locale/LocaleProvider';
import { normalizedStatusExpr } from '#/records/appointments/appointmentStatus';
import { isIn } from '#/records/appointments/appointmentsInWindow';
import { useNamelessPatientLabel } from '#/records/appointments/block/useNamelessPatientLabel';
import { startText } from '#/records/appointments/suggestions/startText';
import { PatientActionButton } from '#/records/patients/actions/PatientActionButton';
import { usePatientActions } from '#/records/patients/actions/usePatientActions';
import { patientPhoneNumbersJson } from '#/records/patients/phoneNumbers/patientPhoneNumbersJson';
import type { LeftOutMember } from '#/records/schedules/week/membersLeftOut';
import { useScheduleSubjects } from '#/records/schedules/week/useScheduleSubjects';
import { getFullName } from '#/utils/getFullName';
import { mergeClasses } from '#/utils/mergeClasses';
import { openAppointmentForm, openHoursEditor } from '../state/calendarForms';
import { type ClosedVisit, closedVisits$, hideClosedVisits, sayVisitCount } from './closedVisits';

/**
 * Takes the ids first and returns the builder that the live query runs. The left join keeps a
 * visit whose patient has no profile row here; its patient columns are then null. Visits that are
 * no longer scheduled, such as cancelled ones, are left out by the status.
 */
const createBuildVisitsQuery = (ids: readonly string[]) => (db: Kysely<ClinicDatabase>) =>
  db
    .selectFrom('patient_appointments')
    .leftJoin('patient_profiles', 'patient_profiles.id', 'patient_appointments.patient_profile_id')
    .where(isIn('patient_appointments.id', ids))
    .where(normalizedStatusExpr('patient_appointments'), '=', 'scheduled')
    .orderBy('patient_appointments.starts_at')
    .select(({ ref }) => [
      'patient_appointments.id',
      'patient_appointments.starts_at',
      'patient_appointments.assigned_organization_member_id',
      'patient_profiles.id as patient_id',
      'patient_profiles.first_name',
      'patient_profiles.last_name',
      'patient_profiles.archived_at',
      patientPhoneNumbersJson(ref('patient_profiles.id')).as('phone_numbers'),
    ]);

/**
 * Derived from the query, so a column added to or removed from the select changes what `Visit`
 * receives.
 */
type Row = RowOf<typeof createBuildVisitsQuery>;

/** A leave of months has hundreds of visits. Further ones appear as the first are rescheduled. */
const SHOWN_AT_ONCE = 100;

/**
 * Lists the visits in a time that was closed, until each is moved or cancelled, and the members whose hours no longer
 * fit into the clinic's.
 */
export const ClosedVisitsLayer = () => {
  const { isOpen, visits, members } = useValue(closedVisits$);
  // Speaks of an absent doctor only if every visit has an `awayId`; a single one closed by the
  // clinic's hours makes it the general title. For an empty list `every` is true, which is why the
  // title below looks at the length first.
  const ofVisits = visits.every(({ awayId }) => awayId) ? 'مواعيد في غياب طبيبها' : 'مواعيد في وقت مغلق';
  return (
    <ResponsiveLayer
      title={visits.length > 0 ? ofVisits : 'دوام خارج دوام العيادة'}
      testID="closed-visits"
      isOpen={isOpen}
      onClose={hideClosedVisits}
      footer={
        <Button className="min-w-28 flex-1" onPress={hideClosedVisits} testID="closed-visits-close">
          <ButtonText>حسنًا</ButtonText>
        </Button>
      }
    >
      {members.length > 0 && <LeftOut members={members} />}
      {visits.length > 0 && <Visits visits={visits} />}
    </ResponsiveLayer>
  );
};

/**
 * Shared by the rows of both lists, so that members and visits have the same least height and the
 * same feedback when pressed.
 */
const ROW = 'min-h-11 justify-center rounded-md active:bg-background-200 web:hover:bg-background-100';

function LeftOut({ members }: { members: readonly LeftOutMember[] }) {
  // The state knows members only by id; their names come from here. Until a subject with that id
  // is found, the row shows an empty name but can already be pressed.
  const subjects = useScheduleSubjects();
  return (
    <View className="mb-4 gap-2">
      <Text className="text-sm text-typography-600">
        دوام هؤلاء لم يعد كله ضمن دوام العيادة. اضغط على الاسم لتعديله.
      </Text>
      {members.map(({ memberId, isShutOut }) => (
        <View key={memberId} className="border-outline-100 border-t pt-2">
          <Pressable
            role="button"
            onPress={() => openHoursEditor(memberId)}
            className={ROW}
            testID={`left-out-${memberId}`}
          >
            <SensitiveText numberOfLines={1} className="font-semibold">
              {subjects.find((subject) => subject.memberId === memberId)?.label ?? ''}
            </SensitiveText>
            <Text className="text-sm text-typography-600">
              {isShutOut ? 'الدوام كله خارج أوقات العيادة، فلا تُقترح مواعيد' : 'جزء من الدوام خارج أوقات العيادة'}
            </Text>
          </Pressable>
        </View>
      ))}
    </View>
  );
}

function Visits({ visits }: { visits: readonly ClosedVisit[] }) {
  const { numberFormatter } = useLocale();
  // Depends on the list itself, so a render for another reason keeps the same builder. The ids
  // stay the same while the list is open and visits are moved; the filter below does the rest.
  const build = useMemo(() => createBuildVisitsQuery(visits.map(({ id }) => id)), [visits]);
  const { data } = useLiveQuery(build, 'calendar:closed-visits');
  // Without this, the sentence that no visit is left would show while the rows are still being
  // loaded.
  if (!data) return null;
  // A visit stays only while it starts when it did and, in an absence, while it still belongs to
  // the absent doctor. One remembered at 10:00 on the 10th disappears once it is moved to the
  // 11th. With `awayId` 'omar' it also disappears when given to 'rana'; with null, a change of
  // doctor alone doesn't help, since the clinic itself is closed then.
  const rows = data.filter((row) =>
    visits.some(
      ({ id, startsAt, awayId }) =>
        id === row.id && startsAt === row.starts_at && (!awayId || awayId === row.assigned_organization_member_id),
    ),
  );
  // The sentence counts all remaining rows, not just the drawn ones: of 250 visits it says 250 and
  // draws the first 100, which are the earliest, as the query sorts by start.
  return (
    <View className="gap-2">
      <Text className="text-sm text-typography-600">
        {rows.length > 0
          ? `${sayVisitCount(rows.length, numberFormatter.format)}. انقلها أو اتصل بأصحابها: لا يصل تذكير بموعد يبدأ في هذا الوقت.`
          : 'لم يبقَ موعد في هذا الوقت.'}
      </Text>
      {rows.slice(0, SHOWN_AT_ONCE).map((row) => (
        <Visit key={row.id} {...row} />
      ))}
    </View>
  );
}

function Visit(row: Row) {
  const locale = useLocale();
  // The query delivers the numbers as JSON text. Parsing it anew in each render would make a new
  // array, and with it a new `patient` below, each time.
  const phone_numbers = useMemo(() => parseJsonArray(row.phone_numbers), [row.phone_numbers]);
  // Null without a profile, so that no actions are asked for a patient who isn't there.
  const patient = useMemo(
    () => (row.patient_id ? { id: row.patient_id, archived_at: row.archived_at, phone_numbers } : null),
    [row.patient_id, row.archived_at, phone_numbers],
  );
  const { actions } = usePatientActions(patient, { maxActionsPerType: 1, isCompact: true });
  // Undefined if the patient has no phone action; the row then has no call button but still opens
  // the appointment.
  const call = actions.find(({ type }) => type === 'phone');
  const start = Date.parse(row.starts_at ?? '');
  const namelessLabel = useNamelessPatientLabel();
  return (
    <View className="flex-row items-center gap-2 border-outline-100 border-t pt-2">
      <Pressable
        role="button"
        onPress={() => openAppointmentForm({ id: row.id })}
        className={mergeClasses('min-w-0 flex-1', ROW)}
        testID={`closed-visit-${row.id}`}
      >
        <SensitiveText numberOfLines={1} className="font-semibold">
          {getFullName(row) || namelessLabel}
        </SensitiveText>
        <WholeParts>
          <Text className="text-sm text-typography-600">{startText(locale, { start, mode: 'datetimes' })}</Text>
          {phone_numbers[0] ? (
            <PhoneNumber value={phone_numbers[0]} className="font-num text-sm text-typography-600" />
          ) : null}
        </WholeParts>
      </Pressable>
      {call && <PatientActionButton action={call} hasWords={false} />}
    </View>
  );
}
