import { useIsClinicArriving } from '#/library/data/liveQueries';

const NOTHING = 'لا نتائج مطابقة';
const STILL_ARRIVING = 'نُحضّر البيانات. قد تظهر نتائج بعد قليل.';

/** The text where there is nothing to choose from: on a new device, what is looked for may still be on its way. */
export const NothingMatches = () => (useIsClinicArriving() ? STILL_ARRIVING : NOTHING);
