import type { RestoreRules } from '#/library/lists/urlState/createRestoreController';
import { userSetting$ } from '#/library/storage/userSetting';
import { isSameContent } from '#/utils/isSameContent';
import { appointmentFiltersParsersByUrlKey } from './calendarFilters';

const { ownCalendar, memberCalendar } = appointmentFiltersParsersByUrlKey;

type CalendarSelection = { clinicId: string | null; ownCalendars: string[]; memberCalendars: string[] };

const NOTHING: CalendarSelection = { clinicId: null, ownCalendars: [], memberCalendars: [] };

/** The external calendars that were shown last. Remembered longer than the other filters, but for one clinic only. */
export const rememberedCalendarSelection$ = userSetting$('calendar.externalCalendars', NOTHING);

export const rememberedSelectionOf = (organizationId: string) => {
  const remembered = rememberedCalendarSelection$.peek();
  const { ownCalendars, memberCalendars } = remembered.clinicId === organizationId ? remembered : NOTHING;
  return { ownCalendars, memberCalendars };
};

type Restore = NonNullable<RestoreRules['buildRestore']>;

/**
 * The values that are restored into the address when the calendar is opened. The choice of external calendars is
 * restored even for a link with filters of its own.
 */
export const buildAppointmentsRestore =
  (clinicId: string): Restore =>
  ({ saved, hasIntent, current }) => {
    const restored = hasIntent ? {} : { ...saved };
    if ('ownCalendar' in current || 'memberCalendar' in current) return restored;
    const { ownCalendar: _own, memberCalendar: _members, ...others } = restored;
    const { ownCalendars, memberCalendars } = rememberedSelectionOf(clinicId);
    return {
      ...others,
      ...(ownCalendars.length > 0 && { ownCalendar: ownCalendar.serialize(ownCalendars) }),
      ...(memberCalendars.length > 0 && { memberCalendar: memberCalendar.serialize(memberCalendars) }),
    };
  };

export const rememberCalendarSelection =
  (clinicId: string): NonNullable<RestoreRules['onRemember']> =>
  (params) => {
    const read = (text: string | undefined) => (text ? (ownCalendar.parse(text) ?? []) : []);
    const selection = {
      clinicId,
      ownCalendars: read(params.ownCalendar),
      memberCalendars: read(params.memberCalendar),
    };
    if (!isSameContent(selection, rememberedCalendarSelection$.peek())) rememberedCalendarSelection$.set(selection);
  };
