import { DAY_MS } from '@quorvelane/domain/durations';
import type { GateDecision, GateMode } from '@quorvelane/superadmin-db/signUpGate';
import { AuthError } from '../auth/AuthError.ts';
import { perStore } from '../store/perStore.ts';
import { domainOf, withParents } from './domainOf.ts';
import { exemptProviderOf } from './mailProviders.ts';
import { throwawayEntryOf } from './throwawayDomains.ts';

export type BlockedDomainRow = { domain: string; reason: string; added_by: string; added_at: string };

export const ATTEMPT_DAYS = 7;
const MODE = 'sign_up_gate_mode';

/** The application knows this message by its first words, and shows it as it stands. */
export class SignUpRefused extends AuthError {
  constructor() {
    const advice = 'يرجى استخدام بريد إلكتروني آخر أو رقم هاتف.';
    super(422, 'email_address_not_authorized', `لا يمكن استخدام هذا العنوان لإنشاء حساب. ${advice}`);
  }
}

/**
 * Judges who opens an account of their own, by the domain of their address. Whoever has an account never meets it.
 * Codes go to everybody, and the refusal comes when the right one is entered: nobody learns from it whose address has
 * an account. A sign-up with a password is refused at once, also for an address that has one.
 */
export const signUpGateOf = perStore((store) => {
  const { sqlite } = store;
  const selectMode = sqlite.prepare<[], GateMode>(`select value from server_values where name = '${MODE}'`).pluck();
  const columns = 'domain, reason, added_by, added_at';
  const select = sqlite.prepare<[string], BlockedDomainRow>(`select ${columns} from blocked_domains where domain = ?`);
  const selectPage = sqlite.prepare<[number, number], BlockedDomainRow>(
    `select ${columns} from blocked_domains order by id desc limit ? offset ?`,
  );
  const countAll = sqlite.prepare<[], number>('select count(*) from blocked_domains').pluck();
  const insert = sqlite.prepare<BlockedDomainRow>(
    `insert into blocked_domains (${columns}) values (@domain, @reason, @added_by, @added_at)`,
  );
  const remove = sqlite.prepare('delete from blocked_domains where domain = ?');
  const countAttempt = sqlite.prepare(`
    insert into sign_up_attempts values (?, ?, 1) on conflict do update set attempts = attempts + 1
  `);
  const forgetOldDays = sqlite.prepare('delete from sign_up_attempts where day < ?');
  const selectAttempts = sqlite.prepare<[string], { decision: GateDecision; attempts: number }>(
    'select decision, sum(attempts) as attempts from sign_up_attempts where day >= ? group by decision',
  );

  const dayBefore = (days: number) => new Date(Date.now() - days * DAY_MS).toISOString().slice(0, 10);
  const firstDay = () => dayBefore(ATTEMPT_DAYS - 1);

  const mode = (): GateMode => selectMode.get() ?? 'enforce';

  /** The operators' entry that has the domain, or one above it. */
  const entryOf = (domain: string): BlockedDomainRow | undefined => {
    for (const parent of withParents(domain)) {
      const entry = select.get(parent);
      if (entry) return entry;
    }
    return undefined;
  };

  const isBlocked = (domain: string): boolean =>
    !exemptProviderOf(domain) && Boolean(entryOf(domain) ?? throwawayEntryOf(domain));

  const count = (decision: GateDecision): void =>
    store.transaction(() => {
      countAttempt.run(dayBefore(0), decision);
      forgetOldDays.run(firstDay());
    });

  return {
    mode,
    /** False when it was that already. */
    setMode: (wanted: GateMode): boolean => wanted !== mode() && store.replace(MODE, wanted),

    /**
     * Throws for a blocked address, and counts that. Otherwise returns the decision that `count` is to note once the
     * account is open; null while the gate is off. Phone numbers have no domain.
     */
    judge: (email: string | null): Exclude<GateDecision, 'blocked'> | null => {
      const inForce = mode();
      if (inForce === 'off') return null;
      if (!email || !isBlocked(domainOf(email))) return 'allowed';
      if (inForce === 'shadow') return 'would_block';
      // Counted in a microtask: the refusal rolls back the transaction around it.
      queueMicrotask(() => count('blocked'));
      throw new SignUpRefused();
    },
    count,

    /** Attempts of the last `ATTEMPT_DAYS` days, today included. */
    readAttempts: (): Partial<Record<GateDecision, number>> =>
      Object.fromEntries(selectAttempts.all(firstDay()).map(({ decision, attempts }) => [decision, attempts])),

    entryOf,
    countEntries: (): number => countAll.get() ?? 0,
    /** The newest first. */
    listEntries: ({ limit, offset }: { limit: number; offset: number }) => selectPage.all(limit, offset),
    add: (entry: Omit<BlockedDomainRow, 'added_at'>): void =>
      void insert.run({ ...entry, added_at: new Date().toISOString() }),
    /** False when the domain itself was not blocked. */
    remove: (domain: string): boolean => remove.run(domain).changes > 0,
  };
});
