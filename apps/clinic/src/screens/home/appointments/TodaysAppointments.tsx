import CalendarDays from 'lucide-react-native/icons/calendar-days';
import { Suspense, useState } from 'react';
import { dateRangeToDayTimeSpan } from '#/components/calendar/dayTime';
import { useToday } from '#/components/dates/useToday';
import { useLazyLayer } from '#/components/layers/useLazyLayer';
import { lazyPart } from '#/components/lazyPart';
import { Panel } from '#/components/panels/Panel';
import { Text } from '#/components/Text';
import type { RowOf } from '#/library/data/LiveQuery';
import { useLiveQuery } from '#/library/data/liveQueries';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useAbilityChecker } from '#/library/permissions/abilityChecker';
import { useOrganization } from '#/library/user/organizationContext';
import { appointmentEditAbilityFor } from '#/records/appointments/appointmentAbilities';
import type { AppointmentItemSpan } from '#/records/appointments/block/calendarItem';
import { RawBlockBase } from '#/records/appointments/block/RawBlockBase';
import { useCurrentMemberId } from '#/records/appointments/patientAppointments/useCurrentMemberId';
import { useReadsOnlyOwn } from '#/records/team/OnlyOwnNote';
import { useToothNumberingSystem } from '#/records/teeth/useToothNumberingSystem';
import { readTreatmentToothIds } from '#/records/treatments/useTreatmentToothIds';
import { getFullName } from '#/utils/getFullName';
import { plainDateToDate } from '#/utils/plainDates';
import { PanelList } from '../PanelList';
import { PanelTitle } from '../PanelTitle';
import { createBuildDayQuery } from './createBuildDayQuery';

const AppointmentRecordFormLayer = lazyPart(async () => ({
  default: (await import('#/records/appointments/form/AppointmentRecordFormLayer')).AppointmentRecordFormLayer,
}));

type Appointment = RowOf<typeof createBuildDayQuery>;

const toSpan = (row: Appointment, day: Date, viewerId: string | null): AppointmentItemSpan => {
  const { id, starts_at, ends_at, status, canceled_at } = row;
  const start = new Date(starts_at ?? day);
  return {
    id,
    ...dateRangeToDayTimeSpan(day, start, new Date(ends_at ?? start)),
    meta: {
      id,
      starts_at,
      ends_at,
      status,
      canceled_at,
      // Those without a name are the viewer's own.
      assigned_doctor_name:
        row.assigned_organization_member_id === viewerId
          ? null
          : getFullName({ first_name: row.assigned_doctor_first_name, last_name: row.assigned_doctor_last_name }),
      color: row.chair_hex_color,
      patient_profile: {
        first_name: row.first_name,
        last_name: row.last_name,
        archived_at: row.patient_archived_at,
      },
      treatment: { id: row.treatment_id, tooth_ids: readTreatmentToothIds(row.tooth_ids) },
      treatment_type: { id: row.treatment_type_id, name: row.treatment_type_name },
    },
  };
};

/** Who comes today, and who is there already. */
export function TodaysAppointments() {
  const { organizationId } = useOrganization();
  const { dayFormatter, dayMonthFormatter } = useLocale();
  // Each row would wait for it by itself.
  useToothNumberingSystem();
  const day = plainDateToDate(useToday());
  const { data, error } = useLiveQuery(createBuildDayQuery(day, organizationId), 'dashboard:appointments');
  const memberId = useCurrentMemberId();
  const checker = useAbilityChecker();
  const readsOnlyOwn = useReadsOnlyOwn('appointments');
  const form = useLazyLayer();
  const [opened, setOpened] = useState<Appointment>();
  if (error) throw error;
  // What colleagues change meanwhile arrives in the open form; one that is called off stays there as it was last.
  const current = data?.find(({ id }) => id === opened?.id);
  if (current && current !== opened) setOpened(current);
  const open = (appointment: Appointment) => {
    setOpened(appointment);
    form.open();
  };
  return (
    <Panel className="px-2 pb-0">
      <PanelTitle title="مواعيد اليوم" className="px-2">
        <Text className="shrink-0 text-typography-500 text-xs">
          {dayFormatter.format(day)} {dayMonthFormatter.format(day)}
        </Text>
      </PanelTitle>
      <PanelList
        rows={data}
        renderRow={(row) => {
          const canOpen =
            row.patient_archived_at ||
            checker?.can(appointmentEditAbilityFor(row.assigned_organization_member_id, memberId));
          return (
            <RawBlockBase
              key={row.id}
              span={toSpan(row, day, memberId)}
              onPress={canOpen ? () => open(row) : undefined}
              testID={`home-appointment-${row.id}`}
            />
          );
        }}
        name="المواعيد"
        emptyText={readsOnlyOwn ? 'لا مواعيد لك اليوم' : 'لا مواعيد اليوم'}
        icon={CalendarDays}
        className="lg:max-h-none"
        contentClassName="gap-1 pb-2"
        testID="todays-appointments"
      />
      <Suspense fallback={null}>
        {form.isWanted && (
          <AppointmentRecordFormLayer isOpen={form.isOpen} onClose={form.close} initialValues={opened} />
        )}
      </Suspense>
    </Panel>
  );
}
