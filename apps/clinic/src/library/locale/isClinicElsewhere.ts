import { observable } from '@legendapp/state';

/** Whether the device's clock shows another time than the clinic's, which all screens show. */
export const isClinicElsewhere$ = observable(false);
