import { observable } from '@legendapp/state';

/** How high the floating buttons at the lower edge reach, of the screen in front; 0 without any. */
export const fabHeight$ = observable(0);
