import { perStore } from '../store/perStore.ts';

/** The account of Google whose calendars a user sees here. */
export type CalendarLink = {
  account_id: string;
  /** The person's lasting id with Google. */
  subject: string;
  email: string;
  /** Google no longer lets the calendars be read, until the person agrees anew. */
  needs_consent: 0 | 1;
};

export const calendarLinksOf = perStore(({ sqlite, transaction }) => {
  const select = sqlite.prepare<[string], CalendarLink>('select * from google_calendar_links where account_id = ?');
  const save = sqlite.prepare<CalendarLink>(
    'insert or replace into google_calendar_links values (@account_id, @subject, @email, @needs_consent)',
  );
  const remove = sqlite.prepare('delete from google_calendar_links where account_id = ?');

  return {
    find: (accountId: string) => select.get(accountId),
    save: (link: CalendarLink) => void transaction(() => save.run(link)),
    remove: (accountId: string) => void transaction(() => remove.run(accountId)),
  };
});
