import { useState } from 'react';
import type { DayTime } from '../../components/calendar/dayTime';
import { GoogleCalendarLogo } from '../../components/icons/GoogleCalendarLogo';
import {
  type AppointmentItemMeta,
  BLOCKED_BLOCK_COLOR,
  type BlockedItemMeta,
  type CalendarItemMeta,
  type LocalEventItemMeta,
  type RemoteEventItemMeta,
  TASK_BLOCK_COLOR,
  type TaskItemMeta,
} from '../../records/appointments/block/calendarItem';
import { RawBlockBase } from '../../records/appointments/block/RawBlockBase';
import { ArchivedPatientBadge } from '../../records/patients/ArchivedPatientBadge';
import { BlockFacesContext } from '../../records/team/BlockDoctorAvatar';
import { Sample } from './Sample';

const DOCTORS = new Map([['rana', 'رنا الحلبي']]);
const START: DayTime = { day: 0, hours: 9, minutes: 30 };
const END: DayTime = { day: 0, hours: 10, minutes: 30 };
const SAMER: AppointmentItemMeta = {
  color: '#0891b2',
  patient_profile: { first_name: 'سامر', last_name: 'حدّاد' },
  treatment_type: { id: 'crown', name: 'تاج زيركون' },
};
const TASK: TaskItemMeta = {
  type: 'task',
  id: 'call',
  description: 'الاتصال بمخبر النور',
  notes: null,
  completed_at: null,
  due_at: null,
  due_date: null,
  due_is_all_day: true,
  assigned_organization_member_id: null,
  assigned_doctor_user_id: 'rana',
  color: TASK_BLOCK_COLOR,
};
const LEAVE: BlockedItemMeta = {
  type: 'member-blocked',
  id: 'leave',
  assigned_organization_member_id: 'rana',
  assigned_doctor_user_id: 'rana',
  assignee_name: 'رنا الحلبي',
  starts_at: null,
  ends_at: null,
  reason: 'إجازة',
  is_all_day: true,
  color: BLOCKED_BLOCK_COLOR,
};
const REMOTE: RemoteEventItemMeta = {
  type: 'calendar-event-remote',
  id: 'fair',
  user_id: 'rana',
  user_external_calendar_id: null,
  title: 'معرض الأجهزة',
  status: null,
  is_all_day: true,
};
const LOCAL: LocalEventItemMeta = {
  type: 'calendar-event-local',
  title: 'مكالمة المورّد',
  notes: null,
  calendarId: 'phone',
  color: '#7c3aed',
  is_all_day: true,
  localEvent: {
    id: 'call',
    calendarId: 'phone',
    title: null,
    notes: null,
    startDate: new Date(0),
    endDate: new Date(0),
    allDay: true,
    color: null,
  },
};
const OTHERS: readonly CalendarItemMeta[] = [
  TASK,
  { ...TASK, id: 'done', completed_at: '2026-12-22T08:00:00Z' },
  LEAVE,
  { ...LEAVE, id: 'closed', assigned_organization_member_id: null, reason: 'عيد الميلاد' },
  REMOTE,
  LOCAL,
  { type: 'calendar-event-hybrid', color: LOCAL.color, local: LOCAL, remote: REMOTE },
];

/** What blocks of the calendar look like, and are dressed with. */
export function BlocksSection() {
  const [now] = useState(() => new Date().toISOString());
  const row = (key: string, meta: AppointmentItemMeta) => (
    <RawBlockBase
      key={key}
      span={{ start: START, end: END, meta: { ...SAMER, starts_at: now, ends_at: now, ...meta } }}
      className="w-[358px]"
    />
  );
  return (
    <BlockFacesContext.Provider value={DOCTORS}>
      <Sample title="في قائمة">
        {['scheduled', 'checked_in', 'completed', 'no_show', 'cancelled'].map((status) => row(status, { status }))}
        {row('archived', { patient_profile: { first_name: 'ليان', archived_at: now } })}
        {row('hidden', { patient_profile: {}, color: null })}
      </Sample>
      <Sample title="طوال اليوم">
        {OTHERS.map((meta) => (
          <RawBlockBase
            key={`${meta.type}${'id' in meta && meta.id}`}
            compact
            span={{ start: START, end: END, meta }}
            className="w-40"
          />
        ))}
      </Sample>
      <Sample title="ما يزيّنها">
        <GoogleCalendarLogo width={16} height={16} />
        <GoogleCalendarLogo width={48} height={48} />
        <ArchivedPatientBadge />
      </Sample>
    </BlockFacesContext.Provider>
  );
}
