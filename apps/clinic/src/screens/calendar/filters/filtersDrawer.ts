import { observable } from '@legendapp/state';

/** Also opened from elsewhere: whoever returns from Google's consent finds their calendars there. */
export const filtersDrawerOpen$ = observable(false);
