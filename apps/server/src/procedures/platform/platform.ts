import { mergeRouters, router } from '../base.ts';
import { accountsRouter } from './accounts.ts';
import { adminsRouter } from './admins.ts';
import { appReviewRouter } from './appReview.ts';
import { organizationBansRouter, userBansRouter } from './bans.ts';
import { clientCapabilitiesRouter } from './clientCapabilities.ts';
import { clinicAssignmentsRouter } from './clinicAssignments.ts';
import { cloneRouter } from './clone.ts';
import { foundOrganizationsRouter } from './organizations.ts';
import { signupGateRouter } from './signupGate.ts';
import { signupReviewsRouter } from './signupReviews.ts';
import { alertTranslationsRouter, systemAlertsRouter } from './systemAlerts.ts';
import { teamMembersRouter } from './teamMembers.ts';
import { txRouter } from './tx.ts';
import { foundUsersRouter } from './users.ts';

/** What the operators' console calls. Each call is `operator(name)`, with its line in `PLATFORM_CALLS`. */
export const platformRouter = router({
  admins: adminsRouter,
  clientCapabilities: clientCapabilitiesRouter,
  teamMembers: teamMembersRouter,
  systemAlerts: systemAlertsRouter,
  alertTranslations: alertTranslationsRouter,
  organizations: mergeRouters(foundOrganizationsRouter, organizationBansRouter),
  users: mergeRouters(foundUsersRouter, accountsRouter, userBansRouter),
  clinicAssignments: clinicAssignmentsRouter,
  signupGate: signupGateRouter,
  signupReviews: signupReviewsRouter,
  appReview: appReviewRouter,
  clone: cloneRouter,
  tx: txRouter,
});
