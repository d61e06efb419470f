/*
 * Keeps one member's progress in one clinic as a row whose `completed_at` is null until the first
 * steps are done. `openClinic` begins such a row in its own transaction, and `onboardingState`
 * asks whether it is finished. Rows are closed or deleted for one place, or for all places of a
 * user; a clinic's rows can also be deleted together.
 */
import { perStore } from '../store/perStore.ts';

type Place = { organization_id: string; user_id: string };

/**
 * Who still has first steps to take in which clinic. Only joining and opening a clinic begins them: a member without a
 * row has finished, as all have who were there before.
 */
export const memberOnboardingsOf = perStore(({ sqlite }) => {
  // `exists` gives 1 or 0 even when there is no row, and `pluck` returns that number itself.
  const isOpen = sqlite
    .prepare<Place, 0 | 1>(
      `select exists (select 1 from organization_member_onboardings
         where organization_id = @organization_id and user_id = @user_id and completed_at is null)`,
    )
    .pluck();
  // The values follow the order of the table's columns. The null at the end is `completed_at`, so
  // a replaced row is open again.
  const insert = sqlite.prepare<Place & { now: string }>(
    'insert or replace into organization_member_onboardings values (@organization_id, @user_id, @now, null)',
  );
  // Only an open row is touched: finishing twice keeps the first time, and finishing without a row
  // adds none.
  const complete = sqlite.prepare<Place & { now: string }>(
    `update organization_member_onboardings set completed_at = @now
     where organization_id = @organization_id and user_id = @user_id and completed_at is null`,
  );
  // The same for all clinics of the user at once.
  const completeAll = sqlite.prepare(
    'update organization_member_onboardings set completed_at = ? where user_id = ? and completed_at is null',
  );
  const remove = sqlite.prepare<Place>(
    'delete from organization_member_onboardings where organization_id = @organization_id and user_id = @user_id',
  );
  const removeClinic = sqlite.prepare('delete from organization_member_onboardings where organization_id = ?');
  const removeUser = sqlite.prepare('delete from organization_member_onboardings where user_id = ?');
  const now = () => new Date().toISOString();

  return {
    // An open row gives 1, so false; a completed row or none gives 0, so true.
    hasFinished: ({ organization_id, user_id }: Place): boolean => isOpen.get({ organization_id, user_id }) !== 1,
    begin: (place: Place) => void insert.run({ ...place, now: now() }),
    finish: (place: Place) => void complete.run({ ...place, now: now() }),
    finishAll: (userId: string) => void completeAll.run(now(), userId),
    forget: (place: Place) => void remove.run(place),
    forgetClinic: (organizationId: string) => void removeClinic.run(organizationId),
    forgetUser: (userId: string) => void removeUser.run(userId),
  };
});
