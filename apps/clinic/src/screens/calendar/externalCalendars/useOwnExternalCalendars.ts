import { useLiveSuspenseQuery } from '../../../library/data/liveQueries';
import { useUser } from '../../../library/user/userContext';
import { createBuildOwnExternalCalendarsQuery } from './createBuildOwnExternalCalendarsQuery';

export type OwnExternalCalendar = {
  id: string;
  name: string | null;
  color: string | null;
  /** "team" or "private" */
  visibility: string | null;
};

/** The calendars that the user has linked. */
export const useOwnExternalCalendars = (): readonly OwnExternalCalendar[] =>
  useLiveSuspenseQuery(createBuildOwnExternalCalendarsQuery(useUser().userId), 'calendar:own-calendars').data;
