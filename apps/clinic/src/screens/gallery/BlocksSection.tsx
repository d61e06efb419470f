import { useState } from 'react';
import type { DayTime } from '../../components/calendar/dayTime';
import { GoogleCalendarLogo } from '../../components/icons/GoogleCalendarLogo';
import type { AppointmentItemMeta } from '../../records/appointments/block/calendarItem';
import { RawBlockBase } from '../../records/appointments/block/RawBlockBase';
import { ArchivedPatientBadge } from '../../records/patients/ArchivedPatientBadge';
import { BlockFacesContext } from '../../records/team/BlockDoctorAvatar';
import { Sample } from './Sample';

const DOCTORS = new Map([['rana', 'رنا الحلبي']]);
const HEIGHTS = [6, 16, 28, 40, 56, 80];
const START: DayTime = { day: 0, hours: 9, minutes: 30 };
const END: DayTime = { day: 0, hours: 10, minutes: 30 };
const SAMER: AppointmentItemMeta = {
  color: '#0891b2',
  patient_profile: { first_name: 'سامر', last_name: 'حدّاد' },
  treatment_type: { id: 'crown', name: 'تاج زيركون' },
};

/** What blocks of the calendar look like, and are dressed with. */
export function BlocksSection() {
  const [now] = useState(() => new Date().toISOString());
  const block = (key: string | number, meta: AppointmentItemMeta, height = 80) => (
    <RawBlockBase
      key={key}
      span={{ start: START, end: END, meta: { ...SAMER, starts_at: now, ends_at: now, ...meta } }}
      drawnHeight={height}
      className="w-56"
      style={{ height }}
    />
  );
  return (
    <BlockFacesContext.Provider value={DOCTORS}>
      <Sample title="الموعد بحسب ما له من مكان">{HEIGHTS.map((height) => block(height, {}, height))}</Sample>
      <Sample title="حالة الموعد، وطبيبه، وما أُلغي، وما يأتي من تقويم آخر">
        {['checked_in', 'completed', 'no_show', 'cancelled'].map((status) => block(status, { status }))}
        {block('doctor', { assigned_doctor_user_id: 'rana' })}
        {block('archived', { patient_profile: { first_name: 'ليان', archived_at: now } })}
        {block('hidden', { patient_profile: {}, color: null })}
        <GoogleCalendarLogo width={16} height={16} />
        <GoogleCalendarLogo width={48} height={48} />
        <ArchivedPatientBadge />
      </Sample>
    </BlockFacesContext.Provider>
  );
}
