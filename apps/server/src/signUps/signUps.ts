import type { GateDecision } from '@quorvelane/superadmin-db/signUpGate';
import { perStore } from '../store/perStore.ts';
import { mailboxOf } from './mailboxOf.ts';
import { scoringOf } from './scoringTimes.ts';

export type SignUpRow = {
  account_id: string;
  email: string | null;
  phone: string | null;
  /** Where the request came from. */
  address: string | null;
  browser: string | null;
  created_at: string;
  /** Null for accounts from before the gate. */
  decision: GateDecision | null;
  /** Where the mail arrives, however the address is written. */
  mailbox: string | null;
  /** When the account is to be scored next. */
  due_at: string | null;
};

/** More before or after an account are not counted one by one. */
export const MOST_NEIGHBOURS = 100;

const firstDueAt = (createdAt: string): string | null => {
  const { nextAt } = scoringOf({ signedUpAt: Date.parse(createdAt) }, Date.parse(createdAt));
  return nextAt === undefined ? null : new Date(nextAt).toISOString();
};

/** How and where people opened their accounts. Those that were made for somebody are not among them. */
export const signUpsOf = perStore(({ sqlite }) => {
  const select = sqlite.prepare<[string], SignUpRow>('select * from sign_ups where account_id = ?');
  const insert = sqlite.prepare<SignUpRow>(`
    insert into sign_ups (account_id, email, phone, address, browser, created_at, decision, mailbox, due_at)
    values (@account_id, @email, @phone, @address, @browser, @created_at, @decision, @mailbox, @due_at)
  `);
  const remove = sqlite.prepare('delete from sign_ups where account_id = ?');
  const selectDue = sqlite.prepare<[string], SignUpRow>(
    'select * from sign_ups where due_at <= ? order by due_at limit 1',
  );
  const setDue = sqlite.prepare('update sign_ups set due_at = ? where account_id = ?');
  type Near = { value: string | null; id: string; from: string; at: string; to: string };
  const selectNear = (column: 'address' | 'browser') => {
    const select = (within: string, order: string) => `
      select * from (
        select account_id from sign_ups where ${column} = @value and ${within} and account_id <> @id
        order by created_at ${order} limit ${MOST_NEIGHBOURS}
      )
    `;
    const before = select('created_at between @from and @at', 'desc');
    const after = select('created_at > @at and created_at <= @to', 'asc');
    return sqlite.prepare<Near, string>(`${before} union all ${after}`).pluck();
  };
  const near = { address: selectNear('address'), browser: selectNear('browser') };
  const selectSameMailbox = sqlite
    .prepare<[string | null, string], string>(
      `select account_id from sign_ups where mailbox = ? and account_id <> ? limit ${MOST_NEIGHBOURS}`,
    )
    .pluck();
  return {
    find: (accountId: string) => select.get(accountId),
    add: (signUp: Omit<SignUpRow, 'mailbox' | 'due_at'>): void =>
      void insert.run({ ...signUp, mailbox: mailboxOf(signUp.email), due_at: firstDueAt(signUp.created_at) }),
    remove: (accountId: string): void => void remove.run(accountId),

    /** The one that has waited longest to be scored. */
    nextDue: (now: Date) => selectDue.get(now.toISOString()),
    /** Does nothing for accounts that somebody else made. */
    setDue: (accountId: string, at: Date | null): void => void setDue.run(at?.toISOString() ?? null, accountId),

    /**
     * Accounts that were opened from the same address, or with the same browser, at most so long before or after. Of
     * many the nearest: those that a program opened first may long have been decided on.
     */
    near: (column: 'address' | 'browser', signUp: SignUpRow, withinMs: number): string[] => {
      const at = Date.parse(signUp.created_at);
      const [from = '', to = ''] = [at - withinMs, at + withinMs].map((time) => new Date(time).toISOString());
      return near[column].all({ value: signUp[column], id: signUp.account_id, from, at: signUp.created_at, to });
    },
    withSameMailbox: ({ mailbox, account_id }: SignUpRow): string[] => selectSameMailbox.all(mailbox, account_id),
  };
});
