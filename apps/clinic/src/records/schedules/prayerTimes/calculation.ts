/** All that comes with the calculation of prayer times, in one file to fetch. */
export {
  createBuildTimetableDaysQuery,
  loadTimetable,
  obtainTimetable,
  timetableLocationOf,
} from './clinicTimetable';
export { isPermanentDownloadError } from './downloadTimetable';
export { prayerBlocksInRange } from './prayerBlocks';
