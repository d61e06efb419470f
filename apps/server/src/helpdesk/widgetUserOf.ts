import { isBanned } from '../operators/isBanned.ts';
import type { Services } from '../services.ts';
import { type WidgetUser, widgetTokensOf } from './widgetTokens.ts';

/** Whether the token is still valid: it ends with the sign-in that got it. */
export const holds = ({ accounts, rows }: Services, { sessionId, userId }: WidgetUser): boolean =>
  accounts.isSessionOpen(sessionId) && !isBanned(rows, userId);

export const widgetUserOf = (services: Services, token: string | undefined): WidgetUser | undefined => {
  const user = token ? widgetTokensOf(services.store).read(token) : undefined;
  return user && holds(services, user) ? user : undefined;
};
