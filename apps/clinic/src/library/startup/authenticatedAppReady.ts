import { observable, when } from '@legendapp/state';
import { startupMetrics } from '#/device/startupMetrics';
import { createLogger } from '../logging/createLogger';
import { describeColdStart } from './describeColdStart';
import { getStartupReport } from './getStartupReport';

const logger = createLogger('StartupMetrics');

/** Turns true when the signed-in application is first shown, and may stay so for the rest of the process. */
export const authenticatedAppReady$ = observable(false);

export const authenticatedAppReadyPromise: Promise<void> = when(authenticatedAppReady$).then(() => {});

/** Tells the operating system that the application is fully drawn; false where the system doesn't ask for that. */
export const reportFullyDrawn = async (): Promise<boolean> => {
  try {
    return (await startupMetrics.reportFullyDrawn?.()) ?? false;
  } catch {
    return false;
  }
};

const stopListening = authenticatedAppReady$.onChange(({ value }) => {
  if (!value) return;
  stopListening();
  startupMetrics.mark('appReady');
  void reportFullyDrawn();
  // Deferred, so that the marks of others who wait for the same signal are in the report.
  setTimeout(() => logger.log(describeColdStart(getStartupReport())));
});
