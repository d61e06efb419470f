import type { ReviewSignal, ReviewStatus, RiskBand, ScoringTrigger } from '@quorvelane/superadmin-db/signUpReviews';
import { perStore } from '../store/perStore.ts';
import type { Score } from './signals.ts';

export type Review = {
  account_id: string;
  /** Null as long as no score has put the account on the list. */
  status: ReviewStatus | null;
  band: RiskBand;
  log_odds: number;
  headline: string | null;
  signals: ReviewSignal[];
  trigger: ScoringTrigger;
  scored_at: string;
  /** When it came to the list, or was decided. */
  changed_at: string;
};

type ReviewRow = Omit<Review, 'signals'> & { signals: string };

type Listed = Pick<Review, 'account_id' | 'band' | 'headline' | 'log_odds'> & {
  email: string | null;
  /** What the account calls its first clinic. */
  clinic: string | null;
};

/** A list of more is no list that anybody reads. */
const MOST_LISTED = 300;

const read = ({ signals, ...review }: ReviewRow): Review => ({ ...review, signals: JSON.parse(signals) });

/** The latest score of each account, and what operators decided on those that it put on their list. */
export const reviewsOf = perStore(({ sqlite }) => {
  const select = sqlite.prepare<[string], ReviewRow>('select * from sign_up_reviews where account_id = ?');
  const selectStatus = sqlite
    .prepare<[string], ReviewStatus | null>('select status from sign_up_reviews where account_id = ?')
    .pluck();
  const selectListed = sqlite.prepare<[ReviewStatus, number], Listed>(`
    select account_id, band, headline, log_odds, email, (
      select name from clinic_openings join organizations on organizations.id = organization_id
      where created_by = account_id order by opened_at limit 1
    ) as clinic
    from sign_up_reviews join accounts on accounts.id = account_id
    where status = ? order by changed_at desc limit ?
  `);
  // Once on the list, an account stays there until it is decided on; and what was decided holds whatever comes.
  const save = sqlite.prepare<Omit<ReviewRow, 'changed_at'>>(`
    insert into sign_up_reviews values (
      @account_id, @status, @band, @log_odds, @headline, @signals, @trigger, @scored_at, @scored_at
    )
    on conflict (account_id) do update set
      changed_at = iif(status is null and excluded.status is not null, excluded.changed_at, changed_at),
      status = coalesce(status, excluded.status), band = excluded.band, log_odds = excluded.log_odds,
      headline = excluded.headline, signals = excluded.signals, "trigger" = excluded."trigger",
      scored_at = excluded.scored_at
  `);
  const change = sqlite.prepare(
    'update sign_up_reviews set status = ?, changed_at = ? where account_id = ? and status is ?',
  );
  return {
    find: (accountId: string): Review | undefined => {
      const found = select.get(accountId);
      return found && read(found);
    },
    statusOf: (accountId: string): ReviewStatus | null => selectStatus.get(accountId) ?? null,
    /** The gravest first of those that wait for a decision, else the latest. */
    list: (status: ReviewStatus): Listed[] => {
      const listed = selectListed.all(status, MOST_LISTED);
      return status === 'pending' ? listed.sort((a, b) => b.log_odds - a.log_odds) : listed;
    },
    save: (accountId: string, trigger: ScoringTrigger, { logOdds, signals, ...score }: Score, now: Date): void => {
      save.run({
        ...score,
        account_id: accountId,
        status: score.band === 'low' ? null : 'pending',
        log_odds: logOdds,
        signals: JSON.stringify(signals),
        trigger,
        scored_at: now.toISOString(),
      });
    },
    /** Does nothing when the account has another status by now. */
    change: (accountId: string, { from, to }: { from: ReviewStatus | null; to: ReviewStatus }): boolean =>
      change.run(to, new Date().toISOString(), accountId, from).changes > 0,
  };
});
