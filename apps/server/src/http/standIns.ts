/*
 * Mounts the consent, drive, helpdesk, outbox and analytics routes on one Hono app, handing each
 * maker the whole services or just the store or outbox. `services.publicly` is looked at first: if
 * it is set, the app gets nothing but handlers that answer 404. Otherwise guards and routes are
 * registered together, and their order matters.
 */
import { Hono } from 'hono';
import { makeAnalyticsPageRoute } from '../analytics/analyticsPageRoute.ts';
import { DRIVE_CONSENT_PATH, makeDriveConsentRoute } from '../backups/driveConsentRoute.ts';
import { CALENDAR_CONSENT_PATH, makeCalendarConsentRoute } from '../googleCalendar/calendarConsentRoute.ts';
import { DRIVE_PATH, makeDriveRoute } from '../googleDrive/driveRoute.ts';
import { HELPDESK_FILES_PATH, makeHelpdeskFileRoutes } from '../helpdesk/fileRoutes.ts';
import { OPERATOR_PATH } from '../helpdesk/operatorPage.ts';
import { makeOperatorRoutes } from '../helpdesk/operatorRoutes.ts';
import { makeWidgetRoutes, WIDGET_PATH } from '../helpdesk/widgetRoutes.ts';
import { makeOutboxRoute } from '../outbox/outboxRoute.ts';
import type { Services } from '../services.ts';
import { allowOwnPages, answerLimit, requestLimit, requireJson } from './guards.ts';

const OUTBOX_PATH = '/outbox';
const ANALYTICS_PATH = '/analytics';

/**
 * The demonstration's pages in place of services that are elsewhere. Whoever reaches them reads all codes and questions,
 * and chooses as whom to go on. So nobody does where clinics work.
 */
export const makeStandIns = (services: Services) => {
  const app = new Hono();
  if (services.publicly) {
    const paths = [CALENDAR_CONSENT_PATH, DRIVE_PATH, WIDGET_PATH, OPERATOR_PATH, OUTBOX_PATH, ANALYTICS_PATH];
    // Else the application's start page would answer.
    for (const path of paths) app.all(`${path}/*`, (c) => c.notFound());
    return app;
  }
  const ownPages = allowOwnPages(services);

  // Hono runs what matches in the order of registration, so a guard has to stand before its route:
  // after it, the guard would not run once the route has answered.
  app.use(CALENDAR_CONSENT_PATH, requestLimit);
  app.route(CALENDAR_CONSENT_PATH, makeCalendarConsentRoute(services));

  app.use(DRIVE_CONSENT_PATH, requestLimit);
  app.route(DRIVE_CONSENT_PATH, makeDriveConsentRoute(services));
  app.route(DRIVE_PATH, makeDriveRoute(services.store));

  // A widget request passes `ownPages`, then `requestLimit`, then `requireJson`; a guard that
  // answers by itself ends the chain there.
  app.use(`${WIDGET_PATH}/*`, ownPages, requestLimit, requireJson);
  app.route(WIDGET_PATH, makeWidgetRoutes(services));
  app.use(`${HELPDESK_FILES_PATH}/*`, ownPages);
  app.route(HELPDESK_FILES_PATH, makeHelpdeskFileRoutes(services.store));
  app.use(`${OPERATOR_PATH}/*`, answerLimit);
  app.route(OPERATOR_PATH, makeOperatorRoutes(services));

  app.route(OUTBOX_PATH, makeOutboxRoute(services.outbox));
  app.route(ANALYTICS_PATH, makeAnalyticsPageRoute(services.store));
  return app;
};
