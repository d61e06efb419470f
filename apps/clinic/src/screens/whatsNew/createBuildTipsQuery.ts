import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import type { RowOf } from '#/library/data/LiveQuery';

/** All notes that the server knows, with the user's view of each. */
export const createBuildTipsQuery = (userId: string) => (db: Kysely<ClinicDatabase>) =>
  db
    .selectFrom('tips')
    .select((eb) => [
      'tips.id as id',
      'tips.type as type',
      'tips.intrusive as intrusive',
      'tips.viewable_from as viewableFrom',
      'tips.viewable_until as viewableUntil',
      eb
        .selectFrom('tip_views')
        .select('tip_views.id')
        .where('tip_views.user_id', '=', userId)
        .whereRef('tip_views.tip_id', '=', 'tips.id')
        .limit(1)
        .as('viewId'),
    ])
    .orderBy('tips.created_at')
    .orderBy('tips.id');
export type TipRow = RowOf<typeof createBuildTipsQuery>;

/** The notes that opened by themselves and that the user has closed, with the id of the row that holds them. */
export const createBuildDismissedTipsQuery = (userId: string) => (db: Kysely<ClinicDatabase>) =>
  db
    .selectFrom('user_preferences')
    .select(['id', 'whats_new_dismissed_intrusive_tips as dismissed'])
    .where('user_id', '=', userId)
    .limit(1);
