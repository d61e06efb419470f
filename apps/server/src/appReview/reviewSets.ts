import type {
  AppReviewClinic,
  AppReviewMarket,
  AppReviewPersona,
  AppReviewStore,
} from '@quorvelane/superadmin-db/appReview';
import { perStore } from '../store/perStore.ts';
import type { PlannedClinic } from './reviewPlan.ts';

type StoredClinic = PlannedClinic & Pick<AppReviewClinic, 'id'>;
type StoredPersona = Omit<AppReviewPersona, 'exists' | 'lastSignInAt'> & { userId: string };
export type StoredSlot = { slot: number; organizations: StoredClinic[]; personas: StoredPersona[] };

export type ReviewSet = {
  /** Also the id of the job that makes the set. */
  id: string;
  tag: string;
  label: string;
  store: AppReviewStore;
  markets: AppReviewMarket[];
  seed: string;
  anchorDate: string;
  specVersion: number;
  /** Kept as they were made, since a later version may make others. */
  slots: StoredSlot[];
  revokedAt: string | null;
};

type SetRow = { id: string; revoked_at: string | null; details: string };

/**
 * The sets of clinics and accounts for those who judge the application in the stores. A set's job says how far it is.
 */
export const reviewSetsOf = perStore(({ sqlite }) => {
  const select = sqlite.prepare<[string], SetRow>('select * from app_review_sets where id = ?');
  const insert = sqlite.prepare('insert into app_review_sets (id, details) values (?, ?)');
  const selectUser = sqlite.prepare<[string]>(`
    select 1 from app_review_sets, json_each(details, '$.slots') as slot, json_each(slot.value, '$.personas') as persona
    where persona.value ->> 'userId' = ?
  `);
  const revoke = sqlite.prepare('update app_review_sets set revoked_at = coalesce(revoked_at, ?) where id = ?');

  return {
    find: (id: string): ReviewSet | undefined => {
      const row = select.get(id);
      return row && { ...JSON.parse(row.details), id, revokedAt: row.revoked_at };
    },
    add: ({ id, ...details }: Omit<ReviewSet, 'revokedAt'>): void => void insert.run(id, JSON.stringify(details)),
    /** Whether a set's accounts include this one. */
    hasUser: (userId: string): boolean => selectUser.get(userId) !== undefined,
    revoke: (id: string): void => void revoke.run(new Date().toISOString(), id),
  };
});
