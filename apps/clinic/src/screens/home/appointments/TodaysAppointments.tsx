/*
 * Shows the current day's appointments around a line at the current time and opens the pressed one
 * in a form. A live query gives the rows, and the clock's minute splits them into those that are
 * over, waiting and next, so rows move along as time passes, without another reading. Each row is
 * turned into the span that the calendar's blocks draw. The row that was opened is kept in state
 * apart from the query's result, which lets the form outlive a row that leaves the list.
 */
import { useValue } from '@legendapp/state/react';
import CalendarDays from 'lucide-react-native/icons/calendar-days';
import { Suspense, useState } from 'react';
import { View } from 'react-native';
import { dateRangeToDayTimeSpan } from '#/components/calendar/dayTime';
import { useToday } from '#/components/dates/useToday';
import { useLazyLayer } from '#/components/layers/useLazyLayer';
import { lazyPart } from '#/components/lazyPart';
import { useIsReadWhole } from '#/components/lists/useIsReadWhole';
import { Panel } from '#/components/panels/Panel';
import { useFormattedPhoneNumber } from '#/components/phone/PhoneNumber';
import { Text } from '#/components/Text';
import type { RowOf } from '#/library/data/LiveQuery';
import { useLiveQuery } from '#/library/data/liveQueries';
import { minute$ } from '#/library/locale/deviceLocale';
import { useLocale } from '#/library/locale/LocaleProvider';
import { formatClockTimeCached, minuteOfClock } from '#/library/locale/timeOfDayTexts';
import { useShortDate } from '#/library/locale/useShortDate';
import { useOrganization } from '#/library/user/organizationContext';
import type { AppointmentItemSpan } from '#/records/appointments/block/calendarItem';
import { RawBlockBase } from '#/records/appointments/block/RawBlockBase';
import { ArrivalsNotedContext } from '#/records/appointments/block/useVisitState';
import { useAreBookingsKnown } from '#/records/appointments/useAreBookingsKnown';
import { areArrivalsNoted, orderFromNow } from '#/records/appointments/visitStage';
import { WaitingVisit, WaitingVisits } from '#/records/appointments/WaitingVisits';
import { isPhone } from '#/records/patients/namesakes/NamesakeNumber';
import { BlockAvatarsProvider } from '#/records/team/BlockDoctorAvatar';
import { useReadsOnlyOwn } from '#/records/team/OnlyOwnNote';
import { useIsMultiDoctorOrg } from '#/records/team/useIsMultiDoctorOrg';
import { useToothNumberingSystem } from '#/records/teeth/useToothNumberingSystem';
import { readTreatmentToothIds } from '#/records/treatments/useTreatmentToothIds';
import { getFullName } from '#/utils/getFullName';
import { plainDateToDate } from '#/utils/plainDates';
import { NothingInPanel } from '../NothingInPanel';
import { PanelTitle } from '../PanelTitle';
import { createBuildDayQuery } from './createBuildDayQuery';
import { DayList } from './DayList';

/**
 * The dynamic import keeps the form's code out of what the panel itself loads. The named export is
 * handed over as `default`, the shape that lazy components are loaded in.
 */
const AppointmentRecordFormLayer = lazyPart(async () => ({
  default: (await import('#/records/appointments/form/AppointmentRecordFormLayer')).AppointmentRecordFormLayer,
}));

type Appointment = RowOf<typeof createBuildDayQuery>;

/**
 * Reshapes a flat, joined row into the nested data of a calendar block. `number` arrives ready for
 * display. The doctor's name is filled in just for clinics with several doctors, and is null
 * elsewhere.
 */
const toSpan = (
  row: Appointment,
  day: Date,
  hasSeveralDoctors: boolean,
  number: string | null,
): AppointmentItemSpan => {
  const { id, starts_at, ends_at, status, canceled_at } = row;
  // A missing start becomes the beginning of the day and a missing end becomes the start. A row
  // without either is thus a range of no length at the day's first instant, not an invalid date.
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
      assigned_doctor_user_id: row.assigned_doctor_user_id,
      assigned_doctor_name: hasSeveralDoctors
        ? getFullName({ first_name: row.assigned_doctor_first_name, last_name: row.assigned_doctor_last_name })
        : null,
      color: row.chair_hex_color,
      patient_profile: {
        first_name: row.first_name,
        last_name: row.last_name,
        archived_at: row.patient_archived_at,
        number,
      },
      treatment: { id: row.treatment_id, tooth_ids: readTreatmentToothIds(row.tooth_ids) },
      treatment_type: { id: row.treatment_type_id, name: row.treatment_type_name },
    },
  };
};

/** The line of the current time, as in the calendar. */
function Now({ at }: { at: Date }) {
  const { clockFormatter } = useLocale();
  return (
    <View className="flex-row items-center py-0.5">
      <Text className="rounded-full bg-typography-900 px-2 py-0.5 font-num text-2xs text-background-0">
        {formatClockTimeCached(clockFormatter, minuteOfClock(at))}
      </Text>
      <View className="h-0.5 flex-1 bg-typography-900" />
    </View>
  );
}

/** Today's appointments: patients who wait and who come next, and above them those who were there. */
export function TodaysAppointments() {
  const { organizationId } = useOrganization();
  const shortDate = useShortDate();
  // Read here once: otherwise each row would suspend by itself.
  useToothNumberingSystem();
  const day = plainDateToDate(useToday());
  const { data, error, refresh } = useLiveQuery(createBuildDayQuery(day, organizationId), 'dashboard:appointments');
  const readsOnlyOwn = useReadsOnlyOwn('appointments');
  const hasSeveralDoctors = useIsMultiDoctorOrg();
  // Subscribes to the minute: each change renders the panel again and sorts the same rows anew.
  const now = new Date(useValue(minute$));
  const form = useLazyLayer();
  // Closing the form doesn't clear this, so the layer keeps its initial values while it is closed.
  const [opened, setOpened] = useState<Appointment>();
  // Goes to the nearest error boundary. On the home page that is the one around this panel's cell,
  // so the other panels stay usable.
  if (error) throw error;
  // The open form gets what colleagues change meanwhile. A cancelled appointment stays there as it was.
  const current = data?.find(({ id }) => id === opened?.id);
  // Setting state while rendering makes React repeat this render at once, before the form could
  // show the old row. It ends after one repeat, when `opened` is `current`. This needs rows that
  // stay the same objects between renders as long as nothing was read anew.
  if (current && current !== opened) setOpened(current);
  const open = (appointment: Appointment) => {
    setOpened(appointment);
    form.open();
  };
  // The empty array drops visits without a doctor, as `flatMap` flattens it away. A doctor with
  // two visits is listed twice: ids a, null, a give a, a.
  const doctors = (data ?? []).flatMap(({ assigned_doctor_user_id: id }) => id ?? []);
  const formatPhone = useFormattedPhoneNumber();
  // Formats what looks like a phone number. Any other number is shown as it was entered, and a
  // missing one stays null.
  const numberOf = ({ patient_number: number }: Appointment) =>
    number && isPhone(number) ? formatPhone(number) : number;
  // For example, at 10:00 a completed visit from 9:00 to 10:00 is over, one of the same time whose
  // patient is checked in is waiting, and one at 11:00 is next. The waiting one remains there at
  // 13:00, as nobody has noted that the patient left.
  const { over, waiting, next } = orderFromNow(data ?? [], now);
  // While this is false, an empty `next` doesn't prove that nobody else comes. The list then says
  // that the rest is being prepared.
  const isWhole = useIsReadWhole(useAreBookingsKnown(), refresh);
  const noneLeft = readsOnlyOwn ? 'لا مواعيد أخرى لك اليوم' : 'لا مواعيد أخرى اليوم';
  // The props that waiting visits share with all others, so that both kinds open the same form.
  // The key is missing here because React wants it written apart from spread props.
  const blockOf = (visit: Appointment) => ({
    span: toSpan(visit, day, hasSeveralDoctors, numberOf(visit)),
    onPress: () => open(visit),
    testID: `home-appointment-${visit.id}`,
  });
  // Undefined data and an empty list both lead to `NothingInPanel`, which tells them apart by
  // `isRead`. The form stands outside the list's condition, so it stays open when the last
  // appointment disappears. Its own Suspense keeps the panel in sight while the form's code loads.
  return (
    <Panel className="px-2 pb-0">
      <PanelTitle title="مواعيد اليوم" className="px-2">
        <Text className="shrink-0 text-typography-500 text-xs">{shortDate(day, { withWeekday: true })}</Text>
      </PanelTitle>
      {!data?.length && (
        <NothingInPanel
          isRead={data !== undefined}
          name="المواعيد"
          emptyText={readsOnlyOwn ? 'لا مواعيد لك اليوم' : 'لا مواعيد اليوم'}
          icon={CalendarDays}
        />
      )}
      {data && data.length > 0 && (
        <BlockAvatarsProvider userIds={doctors}>
          <ArrivalsNotedContext value={areArrivalsNoted(data)}>
            <DayList
              over={over}
              now={<Now at={now} />}
              next={next}
              drawVisit={(visit) => <RawBlockBase key={visit.id} {...blockOf(visit)} />}
              noneLeftText={isWhole ? noneLeft : 'نُحضّر بقيّة المواعيد'}
              testID="todays-appointments"
            >
              {waiting.length > 0 && (
                <WaitingVisits>
                  {waiting.map((visit) => (
                    <WaitingVisit
                      key={visit.id}
                      {...blockOf(visit)}
                      doctorName={hasSeveralDoctors ? visit.assigned_doctor_first_name : null}
                    />
                  ))}
                </WaitingVisits>
              )}
            </DayList>
          </ArrivalsNotedContext>
        </BlockAvatarsProvider>
      )}
      <Suspense fallback={null}>
        {form.isWanted && (
          <AppointmentRecordFormLayer isOpen={form.isOpen} onClose={form.close} initialValues={opened} />
        )}
      </Suspense>
    </Panel>
  );
}
