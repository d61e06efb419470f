/*
 * Adds rows that belong to a user id instead of a clinic: sharing and tip views for an owner, and
 * an external calendar with weekly lectures for a doctor who teaches. Both functions write through
 * the draft's `add` and take their times from its calendar, as a day offset plus minutes since
 * midnight.
 */
import { Constants } from '@quorvelane/domain/enums';
import { tipId } from '../tips/addMissingTips.ts';
import { LAST_DAY } from './calendar.ts';
import type { Member } from './clinic.ts';
import type { Draft } from './draft.ts';

/** What belongs to the owner rather than to a clinic. */
export const addOwnersRows = ({ add, calendar }: Draft, { userId }: Member): void => {
  add('member_availability_sharing', { user_id: userId, enabled: 1 });
  for (const type of Constants.public.Enums.tip_type.slice(0, 3)) {
    add('tip_views', { user_id: userId, tip_id: tipId(type), created_at: calendar.past(-30, 12 * 60) });
  }
};

/** A doctor who also teaches: the colleagues see when, and nothing else. */
export const addLectures = ({ add, calendar }: Draft, { userId }: Member): void => {
  const user_external_calendar_id = add('user_external_calendars', {
    user_id: userId,
    color: '#8b5cf6',
    is_primary: 1,
    visibility: 'team',
    source: 'google',
  });
  // The details carry the id that `add` returned for the calendar, so the calendar row has to be
  // added first.
  add('user_external_calendar_details', { id: user_external_calendar_id, user_id: userId, name: 'الجامعة' });
  for (let day = -14; day <= LAST_DAY; day++) {
    if (calendar.weekday(day) !== 'tuesday') continue;
    // Day -20 lies before the earliest possible lecture on day -14, so no event is recorded after
    // it took place.
    const created_at = calendar.at(-20, 9 * 60);
    const id = add('external_calendar_events', {
      user_id: userId,
      user_external_calendar_id,
      starts_at: calendar.at(day, 10 * 60),
      ends_at: calendar.at(day, 12 * 60),
      is_all_day: 0,
      status: 'confirmed',
      user_busy_status: 'busy',
      created_at,
    });
    add('external_calendar_event_details', { id, user_id: userId, title: 'محاضرة مداواة الأسنان', created_at });
  }
};
