import type { AppointmentStatus } from '#/records/appointments/appointmentStatus';
import { treatmentTypeHexColor } from '#/records/services/treatmentTypeHexColor';
import type { ColorScheme } from '#/utils/colorMaths';
import { getFullName } from '#/utils/getFullName';
import { getAccessibleLabelColors } from '#/utils/labelColorUtils';
import type { AppointmentItem, TaskItem } from './widgetItem';

/** The widget is in Arabic, whatever the phone's language. */
export const WIDGET_LOCALE = 'ar-SY';

const DIVIDER = ' · ';

/** Plain digits where the phone can't write Arabic times: an error would leave the former widget on the home screen. */
export const formatTime = (date: Date) => {
  try {
    return new Intl.DateTimeFormat(WIDGET_LOCALE, { hour: 'numeric', minute: '2-digit' }).format(date);
  } catch {
    return [date.getHours(), date.getMinutes()].map((part) => String(part).padStart(2, '0')).join(':');
  }
};

export const formatWeekdayLabel = (date: Date) => {
  try {
    return new Intl.DateTimeFormat(WIDGET_LOCALE, { weekday: 'long', day: 'numeric', month: 'short' }).format(date);
  } catch {
    return `${date.getDate()}/${date.getMonth() + 1}`;
  }
};

export const fullName = ({ firstName, lastName }: Pick<AppointmentItem, 'firstName' | 'lastName'>) =>
  getFullName({ first_name: firstName, last_name: lastName }) || 'بدون اسم';

export const doctorName = (row: Pick<AppointmentItem, 'doctorFirstName' | 'doctorLastName'>) =>
  getFullName({ first_name: row.doctorFirstName, last_name: row.doctorLastName }) || null;

export const assigneeName = (row: Pick<TaskItem, 'assigneeFirstName' | 'assigneeLastName'>) =>
  getFullName({ first_name: row.assigneeFirstName, last_name: row.assigneeLastName }) || null;

/** Whether an appointment is over, and needs no attention. */
export const isDimmed = (status: AppointmentStatus) => status === 'completed' || status === 'no_show';

export const appointmentSubtitle = (row: AppointmentItem) =>
  [row.treatmentTypeName, doctorName(row), row.chairName].filter(Boolean).join(DIVIDER) || '—';

export const taskSubtitle = (row: TaskItem) => ['مهمة', assigneeName(row)].filter(Boolean).join(DIVIDER);

/** The colour of the service, or else that of the chair. */
export const appointmentAccent = (
  { treatmentTypeId, chairHexColor }: Pick<AppointmentItem, 'treatmentTypeId' | 'chairHexColor'>,
  scheme: ColorScheme,
) => {
  const color = treatmentTypeId ? treatmentTypeHexColor(treatmentTypeId) : chairHexColor;
  return color ? getAccessibleLabelColors(color, scheme).border : null;
};
