import { router } from '../base.ts';
import { organizationsRouter } from './organizations.ts';
import { alertTranslationsRouter, systemAlertsRouter } from './systemAlerts.ts';
import { txRouter } from './tx.ts';
import { usersRouter } from './users.ts';

/** What the operators' console calls. Each call is `operator(name)`, with its line in `PLATFORM_CALLS`. */
export const platformRouter = router({
  systemAlerts: systemAlertsRouter,
  alertTranslations: alertTranslationsRouter,
  organizations: organizationsRouter,
  users: usersRouter,
  tx: txRouter,
});
