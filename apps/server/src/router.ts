import { accountRouter } from './procedures/account.ts';
import { aiRouter } from './procedures/ai.ts';
import { mergeRouters, router } from './procedures/base.ts';
import { deviceLinkRouter } from './procedures/deviceLink.ts';
import { googleCalendarRouter } from './procedures/googleCalendar.ts';
import { inviteRouter } from './procedures/invite.ts';
import { inviteColleaguesRouter } from './procedures/inviteColleagues.ts';
import { permissionsRouter } from './procedures/permissions.ts';
import { powersyncRouter } from './procedures/powersync.ts';
import { prayerTimesRouter } from './procedures/prayerTimes.ts';
import { profileRouter } from './procedures/profile.ts';
import { publicAlertsRouter } from './procedures/publicAlerts.ts';
import { syncRouter } from './procedures/sync.ts';
import { teamMembersRouter } from './procedures/teamMembers.ts';

/** All procedure families of /trpc, one a line; the application imports only the type. */
export const appRouter = router({
  account: accountRouter,
  ai: aiRouter,
  deviceLink: deviceLinkRouter,
  googleCalendar: googleCalendarRouter,
  invite: mergeRouters(inviteRouter, inviteColleaguesRouter),
  permissions: permissionsRouter,
  powersync: powersyncRouter,
  prayerTimes: prayerTimesRouter,
  profile: profileRouter,
  publicAlerts: publicAlertsRouter,
  sync: syncRouter,
  teamMembers: teamMembersRouter,
});

export type AppRouter = typeof appRouter;
