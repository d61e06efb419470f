/*
 * Formats a startup report as one log line: four durations first, then the marks in order of time,
 * counted from the native launch where that is known.
 */
import type { StartupReport } from './getStartupReport';

const duration = (label: string, ms: number | undefined) =>
  `${label}=${ms === undefined ? 'n/a' : `${Math.round(ms)}ms`}`;

/** The launch in one line of the log. */
export const describeColdStart = (report: StartupReport): string => {
  const launch = report.marks.get('nativeLaunchStart');
  // Spreading the map gives a new array, so sorting leaves the report's own order alone.
  const marks = [...report.marks]
    .sort(([, a], [, b]) => a - b)
    .map(([name, startTime]) => `${name}=${Math.round(startTime - (launch ?? 0))}`);
  return [
    'cold start',
    duration('nativeLaunch', report.nativeLaunchMs),
    duration('runJsBundle', report.runJsBundleMs),
    duration('toContentAppeared', report.timeToContentAppearedMs),
    duration('toInteractive', report.timeToInteractiveMs),
    `| marks(ms since ${launch === undefined ? 'boot' : 'launch'}):`,
    ...marks,
  ].join(' ');
};
