import type { BackgroundTaskDefinition } from '#/device/backgroundTasks';
import { backgroundTaskIntervalMinutes } from '#/library/data/background/syncTask';
import { waitForReadySystem } from '#/library/data/background/waitForReadySystem';
import type { PowerSyncSystem } from '#/library/data/PowerSyncSystem';
import { system$ } from '#/library/data/system';
import { createLogger } from '#/library/logging/createLogger';
import { explicitSignOut$, session$ } from '#/library/session/state';
import { isOnHomeScreen, publishSignedOutWidget, publishUpcomingAppointmentsWidget } from './publishWidget';
import { getUpcomingWidgetItems, resolveWidgetOrganizationId } from './readWidgetItems';
import { recordRefresh, type WidgetRefreshMarker } from './refreshMarker';
import { retryOnLock } from './retryOnLock';

const logger = createLogger('Background Task/Widget');

type Options = {
  /** Whether to try again if the database is locked. */
  retryOnLock?: boolean;
  /** Skips drawing if the new widget would only have a later time. */
  onlyChanges?: boolean;
};

const timestamp = () => new Date().toISOString();

/**
 * Whether names from this database may appear on the home screen, which anybody sees. After a sign-out, here or from
 * another device, the data can still be read for a while.
 */
const mayShow = (system: PowerSyncSystem) =>
  !explicitSignOut$.peek() && !!session$.peek() && (system$.peek() as PowerSyncSystem | null) === system;

const showSignedOut = async (record: ReturnType<typeof recordRefresh>) => {
  try {
    await publishSignedOutWidget();
    record({ error: 'no-system', renderedAt: timestamp() });
  } catch (error) {
    logger.warn('Failed to render the signed-out widget:', error);
    record({ error: 'no-system' });
  }
  return false;
};

const refresh = async (
  origin: WidgetRefreshMarker['origin'],
  { retryOnLock: isRetrying = true, onlyChanges = false }: Options = {},
) => {
  const now = new Date();
  const record = recordRefresh({ triggeredAt: now.toISOString(), origin });
  const result = await waitForReadySystem();
  const waitedMsForSystem = Date.now() - now.getTime();
  if (result.status === 'not-ready' && result.reason !== 'no-system') {
    logger.log(`Skipping widget refresh — system not ready (${result.reason}).`);
    record({ waitedMsForSystem, error: result.reason });
    return false;
  }
  if (result.status === 'not-ready') {
    logger.warn(`No PowerSyncSystem after ${waitedMsForSystem}ms — rendering the signed-out widget.`);
    record({ waitedMsForSystem });
    return showSignedOut(record);
  }

  const { system } = result;
  const read = <T>(work: () => Promise<T>) => (isRetrying ? retryOnLock(work) : work());
  const organizationId = await read(() => resolveWidgetOrganizationId(system.db));
  const items = await read(() => getUpcomingWidgetItems(system.db, organizationId, now));
  record({ waitedMsForSystem, queriedAt: timestamp(), count: items.length });
  logger.log(`Queried ${items.length} upcoming item(s) (org=${organizationId ?? 'none'}).`);
  if (!mayShow(system)) return showSignedOut(record);
  if (onlyChanges && isOnHomeScreen(items, now)) return false;

  try {
    await publishUpcomingAppointmentsWidget(items, now);
  } catch (error) {
    record({ renderedAt: timestamp(), ok: false, error: error instanceof Error ? error.message : String(error) });
    logger.error('widget update threw:', error);
    return false;
  }
  // The user may have signed out during the drawing.
  if (!mayShow(system)) return showSignedOut(record);
  record({ renderedAt: timestamp(), ok: true });
  logger.log('widget updated from this context.');
  return true;
};

/** Resolves to true when the next appointments were drawn. Rejects if they could not be read. */
export const runWidgetRefreshNow = (options?: Options) => refresh('manual', options);

/** The background task that updates the widget while the application isn't open. */
export const widgetTaskDefinition: BackgroundTaskDefinition = {
  name: 'widget-refresh-task',
  minimumIntervalInMinutes: backgroundTaskIntervalMinutes,
  run: async () => {
    logger.log('run() entered (headless background context).');
    try {
      await refresh('background');
      return true;
    } catch (error) {
      logger.error('Widget refresh task failed:', error);
      return false;
    }
  },
};
