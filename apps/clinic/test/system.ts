import { observable } from '@legendapp/state';

/** `openTestClinic` puts the system of its own database here. */
export const system$ = observable(null);
