import { HOUR_MS } from '@quorvelane/domain/durations';
import {
  formatClockTime,
  type KindTemplate,
  type ReminderKind,
  relativeDayLabel,
  sampleAppointmentInstant,
  type TemplateContent,
  writeReminder,
} from '@quorvelane/reminder-messages';
import type { OrganizationProfile } from '#/library/user/useOrganizationProfile';
import type { PreviewChannel } from './chatThemes';

/** Null is a patient whose gender was not recorded. */
export type SampleGender = 'f' | 'm' | null;

export type PreviewContent = TemplateContent;

const FAMILY_NAME = 'الأحمد';
const firstNameOf = (gender: SampleGender) => (gender ? { f: 'رنيم', m: 'يوسف' }[gender] : 'نور');

type ClockTime = { hour: number; minute: number };
type SampleTimes = Record<ReminderKind, ClockTime>;

/** From 9:00 to 16:55, in steps of five minutes. */
const drawTime = (): ClockTime => {
  const minutes = 5 * Math.floor(Math.random() * 96);
  return { hour: 9 + Math.floor(minutes / 60), minute: minutes % 60 };
};

export const drawSampleTimes = (): SampleTimes => ({
  reminder: { hour: 10, minute: 30 },
  change_notification: drawTime(),
  cancellation: drawTime(),
});

type SampleClinic = Omit<OrganizationProfile, 'country'> & {
  /** How long before an appointment its reminder is sent. */
  leadHours: number;
  /** The clinic's phone number in the messages. */
  phoneE164?: string;
};

/**
 * Messages that were sent yesterday, so that "أمس" above them agrees with the day that they name: with a lead time of
 * one day that is "غد", and today for who reads the sample.
 */
export const createSamples = (clinic: SampleClinic, times: SampleTimes, now: number) => {
  const { name, timezone: orgTimezone, locale: orgLocale, hourCycle, leadHours, phoneE164 } = clinic;
  const clock = { orgTimezone, orgLocale, hourCycle };
  const startOf = (kind: ReminderKind) =>
    sampleAppointmentInstant({ now, orgTimezone, daysAhead: Math.ceil(leadHours / 24) - 1, ...times[kind] });
  const sentAt = startOf('reminder') - leadHours * HOUR_MS;

  return {
    sentAtDay: relativeDayLabel({ now, instant: sentAt, orgTimezone, orgLocale }),
    sentAtClock: formatClockTime({ instant: sentAt, ...clock }),
    /** The content of a message; null if there is no template for it. */
    contentOf: (
      kind: ReminderKind,
      { channel, gender, templates }: { channel: PreviewChannel; gender: SampleGender; templates?: KindTemplate[] },
    ): PreviewContent | null => {
      const patient = { firstName: firstNameOf(gender), lastName: FAMILY_NAME, gender };
      const facts = { kind, clinic: { ...clock, name, phoneE164 }, patient, startsAt: startOf(kind), now: sentAt };
      return writeReminder(facts, templates)[channel];
    },
  };
};
