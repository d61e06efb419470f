import { startupMetrics } from '#/device/startupMetrics';

export type StartupReport = {
  nativeLaunchMs?: number;
  runJsBundleMs?: number;
  timeToContentAppearedMs?: number;
  timeToInteractiveMs?: number;
  /** Start times by name; the last mark of a name counts. */
  marks: ReadonlyMap<string, number>;
};

/** The durations and marks of this launch so far. */
export const getStartupReport = (): StartupReport => {
  const marks = new Map(startupMetrics.marks().map(({ name, startTime }) => [name, startTime]));
  const between = (from: string, to: string) => {
    const duration = (marks.get(to) ?? Number.NaN) - (marks.get(from) ?? Number.NaN);
    return duration >= 0 ? duration : undefined;
  };
  return {
    nativeLaunchMs: between('nativeLaunchStart', 'nativeLaunchEnd'),
    runJsBundleMs: between('runJsBundleStart', 'runJsBundleEnd'),
    timeToContentAppearedMs: between('nativeLaunchStart', 'contentAppeared'),
    timeToInteractiveMs: between('nativeLaunchStart', 'appReady'),
    marks,
  };
};
