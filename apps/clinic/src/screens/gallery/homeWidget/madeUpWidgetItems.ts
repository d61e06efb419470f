/*
 * Supplies fixed tasks and appointments for the widget samples, spread over three days across the
 * turn of a year. Short tuples are expanded into full items by toItem, and the tasks come first in
 * the list. The dates are constants, so the samples look the same whenever they are opened.
 */
import type { AppointmentItem, WidgetItem } from '#/screens/homeWidget/widgetItem';

type Visit = [day: string, time: string, name: string, service: string, doctor: string, chair?: string];

const visits: readonly Visit[] = [
  ['2027-12-29', '10:30', 'يوسف إبراهيم الأحمد', 'حشوة تجميلية', 'رنا الحلبي', 'الكرسي ١'],
  ['2027-12-29', '12:00', 'نور الهدى مصطفى', 'قلع ضرس العقل', 'سامر عيد', 'الكرسي ٢'],
  ['2027-12-29', '14:00', 'مريم الشامي', 'تبييض الأسنان', 'رنا الحلبي'],
  ['2027-12-29', '15:30', 'Alexander Theodore Montgomery-Whitfield', 'معالجة لبّية', 'ليلى منصور'],
  ['2027-12-30', '09:00', 'كريم حدّاد', 'تاج زيركون', 'سامر عيد'],
  ['2028-01-02', '11:15', 'ليان درويش', 'تنظيف', 'رنا الحلبي'],
];

/**
 * The id is made of day and time, so two visits may not start at the same moment. The sort key of
 * the first is "2027-12-29|1|10:30", which as text comes after a task's "2027-12-29|0". The whole
 * name goes into firstName, and only visits at 10:30 count as completed.
 */
const toItem = ([day, time, firstName, service, doctorFirstName, chairName]: Visit): AppointmentItem => ({
  kind: 'appointment',
  id: `${day} ${time}`,
  day,
  sortKey: `${day}|1|${time}`,
  startsAt: `${day}T${time}`,
  endsAt: `${day}T${time}`,
  firstName,
  lastName: null,
  treatmentTypeId: service,
  treatmentTypeName: service,
  chairName: chairName ?? null,
  chairHexColor: null,
  doctorFirstName: `د. ${doctorFirstName}`,
  doctorLastName: null,
  status: time === '10:30' ? 'completed' : 'scheduled',
});

/**
 * The description doubles as the id, so each task needs different words.
 */
const task = (description: string, isCompleted: boolean): WidgetItem => ({
  kind: 'task',
  id: description,
  day: '2027-12-29',
  sortKey: '2027-12-29|0',
  description,
  isAllDay: true,
  dueAt: '2027-12-29T00:00',
  isCompleted,
  assigneeFirstName: 'سلمى',
  assigneeLastName: 'خوري',
});

export const madeUpWidgetItems: readonly WidgetItem[] = [
  task('طلب قفازات ومواد تخدير', false),
  task('الاتصال بالمخبر', true),
  ...visits.map(toItem),
];
