import { useIsClinicArriving } from '#/library/data/liveQueries';

const NOTHING = 'لا نتائج مطابقة';
const STILL_ARRIVING = 'نُحضّر البيانات. قد تظهر نتائج بعد قليل.';

/** The text of a search without matches. During the first sync, it says that some may still come. */
export const NothingMatches = () => (useIsClinicArriving() ? STILL_ARRIVING : NOTHING);
