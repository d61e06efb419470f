/*
 * Shows the agenda view with sixty made-up appointments, six a day for ten days from the start of
 * this week. The items are built once when the module loads. One button scrolls through the view's
 * ref, while the other puts a reveal request in state that the view receives as a prop.
 */
import { startOfWeek } from 'date-fns';
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { Button, ButtonText } from '#/components/Button';
import { dayTimeAt } from '#/components/calendar/dayTime';
import { FabProvider } from '#/components/floating/FabProvider';
import type { AppointmentItemMeta, CalendarItemSpan } from '#/records/appointments/block/calendarItem';
import { AgendaView, type AgendaViewHandle, type CalendarRevealRequest } from '../calendar/agenda/AgendaView';
import { CalendarViewer } from './CalendarViewer';
import { SAMER } from './madeUpCalendarItems';

/**
 * Weeks start on Saturday here. The items and the view must share this date, since the items' days
 * are offsets from it.
 */
const originDate = startOfWeek(new Date(), { weekStartsOn: 6 });
/**
 * Each entry is laid over SAMER, so it lists only the fields that differ.
 */
const APPOINTMENTS: readonly AppointmentItemMeta[] = [
  { status: 'completed', treatment: { id: 'crown', tooth_ids: [] } },
  { color: '#b45309', patient_profile: { first_name: 'يوسف', last_name: 'إبراهيم الأحمد' }, status: 'checked_in' },
  {
    patient_profile: { first_name: 'نور الهدى', last_name: 'مصطفى' },
    treatment_type: { id: 'pull', name: 'قلع ضرس العقل' },
  },
  { color: '#b45309', patient_profile: { first_name: 'كريم', last_name: 'حدّاد' }, status: 'cancelled' },
  { color: '#7c3aed', patient_profile: { first_name: 'مريم', last_name: 'الشامي' }, notes: 'تأخّرت المرّة الماضية' },
];
const FIRST_HOUR = 9;

/**
 * Index 50, the one that the reveal button asks for, falls on day 8 (50 / 6 rounded down) at 11:00
 * (9 + 50 % 6), and uses the first entry of APPOINTMENTS (50 % 5 = 0).
 */
const items: readonly CalendarItemSpan[] = Array.from({ length: 60 }, (_, index) => {
  const day = Math.floor(index / 6);
  // Minutes since midnight, from 540 (9:00) to 840 (14:00) within a day.
  const from = (FIRST_HOUR + (index % 6)) * 60;
  const id = `agenda-${index}`;
  const [start, end] = [dayTimeAt(day, from), dayTimeAt(day, from + 45)];
  // Date carries over what exceeds its unit, so minute 660 becomes 11:00 and a day past the
  // month's end lands in the next month.
  const at = (minute: number) =>
    new Date(originDate.getFullYear(), originDate.getMonth(), originDate.getDate() + day, 0, minute).toISOString();
  // The id and the times come last, so neither SAMER nor an entry can replace them and they agree
  // with the span.
  const meta = {
    ...SAMER,
    ...APPOINTMENTS[index % APPOINTMENTS.length],
    id,
    starts_at: at(from),
    ends_at: at(from + 45),
  };
  return { id, start, end, meta };
});

export function AgendaSection() {
  const agenda = useRef<AgendaViewHandle>(null);
  // The request's key holds the current time, so pressing again makes a new request even though
  // the id is the same.
  const [request, setRequest] = useState<CalendarRevealRequest>();
  return (
    <CalendarViewer>
      <View className="flex-row gap-2">
        <Button size="xs" variant="outline" testID="agenda-today" onPress={() => agenda.current?.scrollToToday()}>
          <ButtonText>اليوم</ButtonText>
        </Button>
        <Button
          size="xs"
          variant="outline"
          testID="agenda-reveal"
          onPress={() => setRequest({ key: String(Date.now()), id: 'agenda-50' })}
        >
          <ButtonText>موعد بعينه</ButtonText>
        </Button>
      </View>
      <FabProvider>
        <View className="h-[600px] w-full max-w-xl overflow-hidden border border-outline-200">
          <AgendaView ref={agenda} items={items} originDate={originDate} revealRequest={request} />
        </View>
      </FabProvider>
    </CalendarViewer>
  );
}
