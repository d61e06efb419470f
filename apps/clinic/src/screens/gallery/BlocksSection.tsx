import { useState } from 'react';
import type { DayTime } from '#/components/calendar/dayTime';
import { GoogleCalendarLogo } from '#/components/icons/GoogleCalendarLogo';
import type { AppointmentItemMeta } from '#/records/appointments/block/calendarItem';
import { RawBlockBase } from '#/records/appointments/block/RawBlockBase';
import { ArchivedPatientBadge } from '#/records/patients/ArchivedPatientBadge';
import { BlockFacesContext } from '#/records/team/BlockDoctorAvatar';
import { DOCTORS, OTHERS, SAMER } from './madeUpCalendarItems';
import { PlacedBlocks } from './PlacedBlocks';
import { Sample } from './Sample';

const START: DayTime = { day: 0, hours: 9, minutes: 30 };
const END: DayTime = { day: 0, hours: 10, minutes: 30 };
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
      <PlacedBlocks now={now} />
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
