/*
 * Checks the element tree of the widget without drawing it on a device. `readPicture` flattens
 * such a tree to one line per text, with its link, so that a single expectation covers the order,
 * the dimming and the target of a press. The sample rows carry only some fields of an item, hence
 * the casts. Time zone and current time are fixed, because day names and clock times depend on
 * both. The last tests call the text helpers directly.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { WidgetElement } from '#/device/homeWidget';
import { SignedOutWidget, UpcomingAppointmentsWidget } from './homeWidgetPicture';
import type { AppointmentItem, TaskItem, WidgetItem } from './widgetItem';
import { appointmentAccent, appointmentSubtitle, formatTime, formatWeekdayLabel, fullName } from './widgetTexts';

beforeEach(() => {
  vi.stubEnv('TZ', 'Asia/Damascus');
});
afterEach(() => {
  vi.unstubAllEnvs();
  vi.restoreAllMocks();
});

/**
 * Ten minutes before midnight in the stubbed zone, since a date-time string without an offset is
 * read as local time.
 */
const now = () => new Date('2027-03-08T23:50');

const visit = (day: string, values: Partial<AppointmentItem> = {}) =>
  ({
    kind: 'appointment',
    id: day,
    day,
    startsAt: `${day}T10:30`,
    firstName: 'سامر',
    status: 'scheduled',
    ...values,
  }) as WidgetItem;
const task = (day: string, values: Partial<TaskItem> = {}) =>
  ({ kind: 'task', id: day, day, dueAt: `${day}T15:00`, description: 'اتصال', ...values }) as WidgetItem;

/**
 * The text between the two isolating marks that `write` adds. For a text without them
 * `readPicture` gets no match and prints "undefined", which fails the expectation.
 */
const RIGHT_TO_LEFT = /^\u2067(.*)\u2069$/su;

/** Lists the widget's texts, each with the address that a press on it opens. */
const readPicture = (element: WidgetElement, link = ''): string[] => {
  if (element.kind === 'text') {
    const [, text] = RIGHT_TO_LEFT.exec(element.text) ?? [];
    return [`${text} ${element.color === 'onSurfaceVariant' ? '(dim) ' : ''}${link}`.trim()];
  }
  if (!('children' in element)) return [];
  // The link of an inner element wins over that of its container. A day's row replaces the link of
  // the whole widget, and elements without a link inherit the nearest one above.
  const own = 'link' in element ? element.link?.replace('quorvelane:///', '') : undefined;
  return element.children.flatMap((child) => readPicture(child, own ?? link));
};
const read = (...rows: WidgetItem[]) => readPicture(UpcomingAppointmentsWidget({ rows, now: now() }));

it('groups items by day, and links to each day', () => {
  const drawn = read(
    visit('2027-03-07'),
    visit('2027-03-08'),
    task('2027-03-08', { isAllDay: true }),
    visit('2027-03-09'),
  );
  // The dividers have no link of their own and so keep the widget's. The 8th has two items under
  // one divider, and its all-day task adds no time. The button below the list opens the day of the
  // last row, the 9th.
  expect(drawn).toEqual([
    'المواعيد القادمة appointments',
    'موعد appointments?new=appointment',
    'الأحد، ٧ آذار appointments',
    ...['١٠:٣٠ ص', 'سامر', '—'].map((text) => `${text} appointments?day=2027-03-07`),
    'اليوم appointments',
    ...['١٠:٣٠ ص', 'سامر', '—', 'اتصال', 'مهمة'].map((text) => `${text} appointments?day=2027-03-08`),
    'غداً appointments',
    ...['١٠:٣٠ ص', 'سامر', '—'].map((text) => `${text} appointments?day=2027-03-09`),
    'عرض بقية المواعيد appointments?day=2027-03-09',
    'كورفيلان appointments',
    'آخر تحديث ١١:٥٠ م appointments',
  ]);
});

it('says that nothing is coming, or asks a signed-out user to sign in', () => {
  // The first two texts are the title and the button of the header.
  expect(read().slice(2, 4)).toEqual(['لا توجد مواعيد قادمة (dim) appointments', 'كورفيلان appointments']);
  expect(readPicture(SignedOutWidget())).toEqual([
    'المواعيد القادمة appointments',
    'تسجيل الدخول auth',
    'سجّل الدخول لعرض مواعيدك (dim) appointments',
  ]);
});

it.each([
  ['سامر', visit('2027-03-08', { status: 'checked_in' })],
  ['سامر (dim)', visit('2027-03-08', { status: 'completed' })],
  ['بدون اسم (dim)', visit('2027-03-08', { status: 'no_show', firstName: null })],
  ['✓ اتصال (dim)', task('2027-03-08', { isCompleted: true })],
])('dims only finished items: %s', (title, item) => {
  // Index 4 is the item's title, after the header's title and button, the day and the time.
  expect(read(item)[4]).toBe(`${title} appointments?day=2027-03-08`);
});

it('keeps each text to one line, and never truncates times', () => {
  const texts = (element: WidgetElement): WidgetElement[] =>
    'children' in element ? element.children.flatMap(texts) : element.kind === 'text' ? [element] : [];
  const drawn = texts(UpcomingAppointmentsWidget({ rows: [visit('2027-03-08')], now: now() }));
  // `expect.anything()` matches whatever is neither null nor undefined, so a text that sets
  // `maxLines` at all fails here.
  expect(drawn).not.toContainEqual(expect.objectContaining({ maxLines: expect.anything() }));
  const fixed = drawn.filter((text) => 'isFixed' in text && text.isFixed).map((text) => Object(text).text);
  expect(fixed).toEqual(['\u2067١٠:٣٠ ص\u2069', '\u2067آخر تحديث ١١:٥٠ م\u2069']);
});

it('takes the colour of the service, or else of the chair', () => {
  const accent = (treatmentTypeId: string | null, chairHexColor: string | null) =>
    appointmentAccent({ treatmentTypeId, chairHexColor }, 'light');
  // With a service the chair's colour makes no difference. It counts only when the service is
  // null, and without either there is no accent.
  expect(accent('crowns', '#0d9488')).toBe(accent('crowns', null));
  expect(accent(null, '#0d9488')).toMatch(/^rgb/);
  expect(accent(null, null)).toBeNull();
});

it('joins the known details of an appointment, and the parts of a name', () => {
  const row = { treatmentTypeName: 'تاج', doctorFirstName: 'رنا', doctorLastName: 'الحلبي', chairName: 'الكرسي ١' };
  expect(appointmentSubtitle(row as AppointmentItem)).toBe('تاج · رنا الحلبي · الكرسي ١');
  expect(fullName({ firstName: null, lastName: 'حدّاد' })).toBe('حدّاد');
});

it('formats times and days without `Intl`, if that fails', () => {
  // A `function` rather than an arrow function, so that it can also be called with `new`.
  vi.spyOn(Intl, 'DateTimeFormat').mockImplementation(function lackLocale() {
    throw new RangeError('Incorrect locale');
  });
  expect([formatTime(new Date('2027-03-08T09:05')), formatWeekdayLabel(now())]).toEqual(['09:05', '8/3']);
});
