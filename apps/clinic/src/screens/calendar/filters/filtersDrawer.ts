import { observable } from '@legendapp/state';

/** Global, since the drawer also opens when the user returns from Google's consent page. */
export const filtersDrawerOpen$ = observable(false);
