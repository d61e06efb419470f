/*
 * Draws calendar blocks three ways: placed by PlacedBlocks, as rows of a list, and compact as
 * all-day items, with the badges after them. The context with the doctors surrounds everything,
 * while the one about noted arrivals covers only the visits. The placed blocks and the list share
 * the same visits.
 */
import { useState } from 'react';
import type { DayTime } from '#/components/calendar/dayTime';
import { GoogleCalendarLogo } from '#/components/icons/GoogleCalendarLogo';
import type { AppointmentItemMeta } from '#/records/appointments/block/calendarItem';
import { RawBlockBase } from '#/records/appointments/block/RawBlockBase';
import { ArrivalsNotedContext } from '#/records/appointments/block/useVisitState';
import { ArchivedPatientBadge } from '#/records/patients/ArchivedPatientBadge';
import { BlockFacesContext } from '#/records/team/BlockDoctorAvatar';
import { DOCTORS, OTHERS, visitsAt } from './madeUpCalendarItems';
import { PlacedBlocks } from './PlacedBlocks';
import { Sample } from './Sample';

/**
 * Both samples drawn directly here give this hour to each block. Their width comes from the class
 * name, not from the time.
 */
const START: DayTime = { day: 0, hours: 9, minutes: 30 };
const END: DayTime = { day: 0, hours: 10, minutes: 30 };

/** The calendar's blocks in all their looks, and the icons and badges on them. */
export function BlocksSection() {
  // Reads the clock once, so the visits keep their times when the section rerenders.
  const [visits] = useState(() => visitsAt(Date.now()));
  // These are spread over the first visit and keep its other fields. The patient profile is
  // replaced whole rather than merged, so the second one has no name at all.
  const others: AppointmentItemMeta[] = [
    { patient_profile: { first_name: 'ليان', archived_at: '2026-12-22T08:00:00Z' } },
    { patient_profile: {}, color: null },
  ];
  // The all-day keys join type and id. An item without an id gets the text "false" in its place,
  // so two such items must differ in type to keep their keys unique.
  return (
    <BlockFacesContext.Provider value={DOCTORS}>
      <ArrivalsNotedContext value>
        <PlacedBlocks visits={visits} />
        <Sample title="في قائمة">
          {[...visits, ...others.map((other) => ({ ...visits[0], ...other }))].map((meta, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: the list never changes
            <RawBlockBase key={index} span={{ start: START, end: END, meta }} className="w-[358px]" />
          ))}
        </Sample>
      </ArrivalsNotedContext>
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
