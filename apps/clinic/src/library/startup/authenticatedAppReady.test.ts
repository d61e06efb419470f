/*
 * Checks the cold-start report from both ends: the first test flips the real ready signal and
 * reads the logged line, the second builds the report directly from a list of marks. Both work on
 * one mocked mark list, emptied after each test. The listener behind the signal removes itself at
 * the first true, so just one test in this module can trigger it.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { authenticatedAppReady$, authenticatedAppReadyPromise } from './authenticatedAppReady';
import { describeColdStart } from './describeColdStart';
import { getStartupReport } from './getStartupReport';

const log = vi.hoisted(() => vi.fn());
/**
 * Hoisted because the mock factories below run before ordinary constants of this module exist.
 */
const metrics = vi.hoisted(() => ({
  marked: [] as { name: string; startTime: number }[],
  reportFullyDrawn: vi.fn().mockRejectedValue(new Error('no activity')),
}));
vi.mock('../logging/createLogger', () => ({ createLogger: () => ({ log }) }));
vi.mock('#/device/startupMetrics', () => ({
  startupMetrics: {
    // With the launch at 500, a mark at 4709.6 lies 4209.6 ms after it, which is logged as 4210.
    mark: (name: string) => metrics.marked.push({ name, startTime: 4709.6 }),
    marks: () => metrics.marked,
    reportFullyDrawn: metrics.reportFullyDrawn,
  },
}));

const timeline = (marks: Record<string, number>) =>
  Object.entries(marks).map(([name, startTime]) => ({ name, startTime }));

afterEach(() => {
  metrics.marked = [];
});

it('reports the launch once, with the marks of everybody who waited for it', async () => {
  metrics.marked = timeline({
    nativeLaunchStart: 500,
    nativeLaunchEnd: 912.4,
    runJsBundleStart: 1020,
    runJsBundleEnd: 1675,
    contentAppeared: 2404,
  });
  // Registered after the module's own listener, so this mark comes after appReady; it reaches the
  // report because logging is deferred by a timeout.
  const stop = authenticatedAppReady$.onChange(() => metrics.marked.push({ name: 'banner', startTime: 4710 }));
  // The second true must change nothing, since the listener is gone by then.
  for (const isReady of [true, false, true]) authenticatedAppReady$.set(isReady);
  stop();
  await authenticatedAppReadyPromise;
  await vi.waitFor(() => expect(log).toHaveBeenCalled());
  expect(log.mock.calls).toEqual([
    [
      'cold start nativeLaunch=412ms runJsBundle=655ms toContentAppeared=1904ms toInteractive=4210ms | marks(ms since launch): nativeLaunchStart=0 nativeLaunchEnd=412 runJsBundleStart=520 runJsBundleEnd=1175 contentAppeared=1904 appReady=4210 banner=4210',
    ],
  ]);
  expect(metrics.reportFullyDrawn).toHaveBeenCalledOnce();
});

it('does without the marks of the platform, and without impossible durations', () => {
  // The bundle would have taken 100 - 200 = -100 ms, so it becomes n/a. The later appReady
  // replaces the first, and 300.5 rounds to 301.
  metrics.marked = [
    ...timeline({ runJsBundleEnd: 100, runJsBundleStart: 200, appReady: 1 }),
    ...timeline({ appReady: 300.5 }),
  ];
  expect(describeColdStart(getStartupReport())).toBe(
    'cold start nativeLaunch=n/a runJsBundle=n/a toContentAppeared=n/a toInteractive=n/a | marks(ms since boot): runJsBundleEnd=100 runJsBundleStart=200 appReady=301',
  );
});
