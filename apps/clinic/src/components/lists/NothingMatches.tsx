import { useNullableSystem, useSystemStatus } from '#/library/data/liveQueries';

const NOTHING = 'لا نتائج مطابقة';
const STILL_ARRIVING = 'نُحضّر البيانات. قد تظهر نتائج بعد قليل.';

/** The text where a search among choices found nothing: on a new device, what is looked for may still be on its way. */
export const NothingMatches = () => (useNullableSystem() ? <InClinic /> : NOTHING);

const InClinic = () => (useSystemStatus().isFirstSyncCompleted ? NOTHING : STILL_ARRIVING);
