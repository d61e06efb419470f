import { calendarLinksOf } from '../googleCalendar/calendarLinks.ts';
import type { Services } from '../services.ts';

/** Whoever has calendars of Google has linked an account there, and can end that. */
export const linkCalendarAccounts = ({ accounts, rows, store }: Services): void => {
  const links = calendarLinksOf(store);
  for (const { user_id } of rows.find('user_external_calendars', { is_primary: 1 })) {
    const account = user_id ? accounts.findAccount({ id: user_id }) : undefined;
    if (!account || links.find(account.id)) continue;
    links.save({ account_id: account.id, subject: account.id, email: account.email ?? '', needs_consent: 0 });
  }
};
