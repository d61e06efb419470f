/*
 * Describes the widget as a tree of plain elements, which `publishWidget` hands to the device. The
 * rows come in already sorted, and are turned into a list with a divider before each new day.
 * Nothing here reads the clock: `now` is passed in, and decides which day is called today and what
 * the footer shows as the last update. Both pictures, with and without a signed-in user, share one
 * frame and header, and are then offered with the same content in each size.
 */
import { addDays } from 'date-fns';
import type { WidgetColor, WidgetElement, WidgetText, WidgetVariant } from '#/device/homeWidget';
import { dayKeyToLocalDate, localDayKey } from './dayKeys';
import type { AppointmentItem, TaskItem, WidgetItem } from './widgetItem';
import {
  appointmentAccent,
  appointmentSubtitle,
  formatTime,
  formatWeekdayLabel,
  fullName,
  isDimmed,
  taskSubtitle,
} from './widgetTexts';

/** The widget's id, as app.json declares it. */
export const UPCOMING_APPOINTMENTS_WIDGET_ID = 'appointments_today';

/**
 * Three slashes, because the host is empty and `appointments` belongs to the path.
 */
const APPOINTMENTS = 'quorvelane:///appointments';
const linkToDay = (dayKey: string) => `${APPOINTMENTS}?day=${dayKey}`;

const SIZES = [
  { width: 250, height: 180 },
  { width: 250, height: 320 },
  { width: 320, height: 400 },
];

/** Isolates a text as right to left, so that a Latin name at its beginning doesn't reverse the line. */
const write = (text: string, size: number, color: WidgetColor, look: Partial<WidgetText> = {}): WidgetText => ({
  kind: 'text',
  text: `\u2067${text}\u2069`,
  size,
  color,
  ...look,
});

/**
 * Without a size, to push neighbours apart: once between title and button in the header, and on
 * both sides of the button that ends the list, to centre it.
 */
const SPACE: WidgetElement = { kind: 'space' };
const gap = (size: number): WidgetElement => ({ kind: 'space', size });

/**
 * `as const` keeps `kind` as the literal 'row'. Widened to a string, it would no longer fit
 * `WidgetElement` when spread into a button.
 */
const BUTTON = { kind: 'row', minHeight: 32, radius: 16, padding: { sides: 12 } } as const;

const filledButton = (text: string, link: string, icon: readonly WidgetElement[] = []): WidgetElement => ({
  ...BUTTON,
  background: 'primaryContainer',
  link,
  children: [...icon, write(text, 13, 'onPrimaryContainer')],
});

const ADD_ICON: readonly WidgetElement[] = [
  { kind: 'image', name: 'widget_ic_add', size: 16, color: 'onPrimaryContainer' },
  gap(6),
];

const header = (button: WidgetElement): WidgetElement => ({
  kind: 'row',
  children: [write('المواعيد القادمة', 15, 'onSurface', { isBold: true }), SPACE, button],
});

/**
 * The frame of both pictures. Its link applies wherever a press hits nothing with a link of its
 * own, such as the header's title or the footer.
 */
const whole = (fills: 'top' | 'middle', children: readonly WidgetElement[]): WidgetElement => ({
  kind: 'column',
  fills,
  background: 'background',
  radius: 24,
  padding: { top: 11, bottom: 9, sides: 14 },
  link: APPOINTMENTS,
  children,
});

export const DayDivider = ({ label, isFirst }: { label: string; isFirst: boolean }): WidgetElement => ({
  kind: 'row',
  padding: { top: isFirst ? 0 : 12, bottom: 1 },
  children: [write(label, 12, 'outline'), gap(8), { kind: 'bar', height: 1, color: 'rule' }],
});

/**
 * What both kinds of item are reduced to before drawing. Without an accent the bar takes the
 * colour 'outline', and without a time the time's column stays empty.
 */
type Row = {
  dayKey: string;
  accent: WidgetColor | null;
  time: string | null;
  title: string;
  subtitle: string;
  titleColor: WidgetColor;
  /** Whether the item is done. Widgets can't strike text through, so a check mark shows it. */
  struckThrough?: boolean;
};

/**
 * The time's column keeps its width of 58 even when empty, so that the titles of all-day tasks
 * line up with the others. Bar, gap and time take 4 + 8 + 58 = 70. At the smallest width of 250,
 * less 14 of padding on each side, 152 remain for title and subtitle.
 */
export const ItemRow = ({
  dayKey,
  accent,
  time,
  title,
  subtitle,
  titleColor,
  struckThrough = false,
}: Row): WidgetElement => ({
  kind: 'row',
  minHeight: 44,
  link: linkToDay(dayKey),
  children: [
    { kind: 'bar', width: 4, height: 30, radius: 2, color: accent ?? 'outline' },
    gap(8),
    { kind: 'column', width: 58, children: time ? [write(time, 13, 'onSurface', { isFixed: true })] : [] },
    {
      kind: 'column',
      grows: true,
      children: [write(struckThrough ? `✓ ${title}` : title, 15, titleColor), write(subtitle, 12, 'outline')],
    },
  ],
});

export const AppointmentRow = ({ row }: { row: AppointmentItem }) => {
  // The light accent in the dark theme too: dark accents are made for darker backgrounds, and would hardly show on the
  // widget's grey.
  const accent = appointmentAccent(row, 'light');
  return ItemRow({
    dayKey: row.day,
    accent: accent ? { light: accent, dark: accent } : null,
    time: formatTime(new Date(row.startsAt)),
    title: fullName(row),
    subtitle: appointmentSubtitle(row),
    titleColor: isDimmed(row.status) ? 'onSurfaceVariant' : 'onSurface',
  });
};

/**
 * An all-day task has a `dueAt` too, but its time is left out, because only the day counts. A
 * completed task is both dimmed and marked with a check.
 */
export const TaskRow = ({ row }: { row: TaskItem }) =>
  ItemRow({
    dayKey: row.day,
    accent: null,
    time: row.isAllDay ? null : formatTime(new Date(row.dueAt)),
    title: row.description,
    subtitle: taskSubtitle(row),
    titleColor: row.isCompleted ? 'onSurfaceVariant' : 'onSurface',
    struckThrough: row.isCompleted,
  });

/**
 * Names a day relative to `now`: on 2027-03-08, the key 2027-03-09 is tomorrow, and 2027-03-07
 * gets a weekday label. Earlier days do occur, as an appointment may have begun before midnight.
 * `addDays` counts calendar days, so a day of 23 or 25 hours does no harm.
 */
const nameDay = (day: string, now: Date) => {
  if (day === localDayKey(now)) return 'اليوم';
  return day === localDayKey(addDays(now, 1)) ? 'غداً' : formatWeekdayLabel(dayKeyToLocalDate(day));
};

/**
 * Expects rows sorted by day, since each row is compared only with the one before it; unsorted
 * rows would repeat a day's divider. The first row has no predecessor and so gets a divider in any
 * case. A divider shares a column with the item below it, which makes both one entry of the list.
 */
const listItems = (rows: readonly WidgetItem[], lastDay: string, now: Date): WidgetElement => ({
  kind: 'list',
  children: [
    ...rows.map(
      (row, index): WidgetElement => ({
        kind: 'column',
        children: [
          ...(row.day === rows[index - 1]?.day
            ? []
            : [DayDivider({ label: nameDay(row.day, now), isFirst: index === 0 })]),
          row.kind === 'task' ? TaskRow({ row }) : AppointmentRow({ row }),
        ],
      }),
    ),
    {
      kind: 'row',
      padding: { top: 8, bottom: 8 },
      children: [
        SPACE,
        {
          ...BUTTON,
          border: 'outline',
          link: linkToDay(lastDay),
          children: [write('عرض بقية المواعيد', 13, 'primary')],
        },
        SPACE,
      ],
    },
  ],
});

const footer = (now: Date): WidgetElement => ({
  kind: 'row',
  padding: { top: 4 },
  children: [
    { kind: 'image', name: 'widget_app_icon', size: 14, label: 'كورفيلان' },
    gap(6),
    write('كورفيلان', 10, 'outline'),
    SPACE,
    write(`آخر تحديث ${formatTime(now)}`, 10, 'outline', { isFixed: true }),
  ],
});

export const UpcomingAppointmentsWidget = ({ rows, now }: { rows: readonly WidgetItem[]; now: Date }) => {
  // Undefined for an empty list, which then gives way to a message. Otherwise its day is the
  // target of the button below the list, where the widget's items end.
  const last = rows.at(-1);
  return whole('top', [
    header(filledButton('موعد', `${APPOINTMENTS}?new=appointment`, ADD_ICON)),
    gap(4),
    ...(last ? [listItems(rows, last.day, now)] : [write('لا توجد مواعيد قادمة', 12, 'onSurfaceVariant'), SPACE]),
    footer(now),
  ]);
};

/**
 * Takes no rows, so it can't show a patient's name. The sentence may wrap to a second line, unlike
 * the other texts, which set no `maxLines`.
 */
export const SignedOutWidget = () =>
  whole('middle', [
    header(filledButton('تسجيل الدخول', 'quorvelane:///auth')),
    gap(4),
    write('سجّل الدخول لعرض مواعيدك', 12, 'onSurfaceVariant', { maxLines: 2 }),
  ]);

/**
 * The variants share one content object and differ only in `size`, so a change to the layout has
 * to suit the smallest size as well as the largest.
 */
const inAllSizes = (content: WidgetElement): WidgetVariant[] => SIZES.map((size) => ({ size, content }));

export const renderUpcomingAppointmentsVariants = (items: readonly WidgetItem[], now: Date) =>
  inAllSizes(UpcomingAppointmentsWidget({ rows: items, now }));

export const renderSignedOutVariants = () => inAllSizes(SignedOutWidget());
