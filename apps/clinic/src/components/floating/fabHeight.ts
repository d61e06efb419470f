import { observable } from '@legendapp/state';

/** The height that the front screen's floating buttons take at the lower edge; 0 without any. */
export const fabHeight$ = observable(0);
