/*
 * Joins the routers of the separate procedure modules into the one tree that the server offers.
 * The keys are part of the interface: each is the first part of its procedures' paths, so renaming
 * one breaks clients that still call the old path, even though the server itself compiles. Under
 * invite and onboarding, mergeRouters puts the procedures of two modules side by side on one
 * level, so a procedure's name must be unique across both modules of such a pair. A new module
 * takes effect only once it is imported and given a key here.
 */
import { accountRouter } from './procedures/account.ts';
import { aiRouter } from './procedures/ai.ts';
import { appointmentRemindersRouter } from './procedures/appointmentReminders.ts';
import { appUpdatesRouter } from './procedures/appUpdates.ts';
import { auditRouter } from './procedures/audit.ts';
import { mergeRouters, router } from './procedures/base.ts';
import { deviceLinkRouter } from './procedures/deviceLink.ts';
import { downloadsRouter } from './procedures/downloads.ts';
import { googleCalendarRouter } from './procedures/googleCalendar.ts';
import { imagesRouter } from './procedures/images.ts';
import { inviteRouter } from './procedures/invite.ts';
import { inviteColleaguesRouter } from './procedures/inviteColleagues.ts';
import { onboardingRouter } from './procedures/onboarding.ts';
import { onboardingPlacesRouter } from './procedures/onboardingPlaces.ts';
import { organizationRouter } from './procedures/organization.ts';
import { organizationPhoneNumbersRouter } from './procedures/organizationPhoneNumbers.ts';
import { permissionsRouter } from './procedures/permissions.ts';
import { platformRouter } from './procedures/platform/platform.ts';
import { powersyncRouter } from './procedures/powersync.ts';
import { prayerTimesRouter } from './procedures/prayerTimes.ts';
import { profileRouter } from './procedures/profile.ts';
import { publicAlertsRouter } from './procedures/publicAlerts.ts';
import { scheduledExportRouter } from './procedures/scheduledExport.ts';
import { sessionsRouter } from './procedures/sessions.ts';
import { supportRouter } from './procedures/support.ts';
import { syncRouter } from './procedures/sync.ts';
import { teamMembersRouter } from './procedures/teamMembers.ts';
import { uploadsRouter } from './procedures/uploads.ts';

/** All procedure families of /trpc, one a line; the application imports only the type. */
export const appRouter = router({
  account: accountRouter,
  ai: aiRouter,
  appointmentReminders: appointmentRemindersRouter,
  appUpdates: appUpdatesRouter,
  audit: auditRouter,
  deviceLink: deviceLinkRouter,
  downloads: downloadsRouter,
  googleCalendar: googleCalendarRouter,
  images: imagesRouter,
  invite: mergeRouters(inviteRouter, inviteColleaguesRouter),
  onboarding: mergeRouters(onboardingRouter, onboardingPlacesRouter),
  organization: organizationRouter,
  organizationPhoneNumbers: organizationPhoneNumbersRouter,
  permissions: permissionsRouter,
  platform: platformRouter,
  powersync: powersyncRouter,
  prayerTimes: prayerTimesRouter,
  profile: profileRouter,
  publicAlerts: publicAlertsRouter,
  scheduledExport: scheduledExportRouter,
  sessions: sessionsRouter,
  support: supportRouter,
  sync: syncRouter,
  teamMembers: teamMembersRouter,
  uploads: uploadsRouter,
});

/**
 * Derived from the value, so a procedure that is added or changed in a module reaches the callers'
 * types without a second declaration. Importing it as a type keeps the server's code out of the
 * client's bundle.
 */
export type AppRouter = typeof appRouter;
