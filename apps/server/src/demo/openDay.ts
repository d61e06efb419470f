import type { Calendar } from '../sampleClinics/calendar.ts';
import { OPENING_HOURS } from '../sampleClinics/content/clinic.ts';

/** That day, or the last one before it on which the clinic was open. */
export const openDay = (calendar: Calendar, day: number): number =>
  OPENING_HOURS[calendar.weekday(day)] ? day : openDay(calendar, day - 1);
