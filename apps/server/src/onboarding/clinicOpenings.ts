import { perStore } from '../store/perStore.ts';

type ClinicOpening = {
  organization_id: string;
  /** Who opened the clinic: the dentist, or an operator, who looks after it from then on. */
  onboarded_by: string;
  /** The owner for whom it was made: a ban of theirs closes it. */
  created_by: string;
  opened_at: string;
};

/** Who opened a clinic, and for whom. In `organizations`, every member's device would get that. */
export const clinicOpeningsOf = perStore(({ sqlite }) => {
  const select = sqlite.prepare<[string], ClinicOpening>('select * from clinic_openings where organization_id = ?');
  const selectSince = sqlite.prepare<[string, string], ClinicOpening>(
    'select * from clinic_openings where created_by = ? and opened_at >= ? order by opened_at',
  );
  const selectOnboarded = sqlite
    .prepare<[string], string>('select organization_id from clinic_openings where onboarded_by = ?')
    .pluck();
  const insert = sqlite.prepare<ClinicOpening>(
    'insert into clinic_openings values (@organization_id, @onboarded_by, @created_by, @opened_at)',
  );
  const remove = sqlite.prepare('delete from clinic_openings where organization_id = ?');
  const blankUser = sqlite.prepare<{ userId: string }>(`
    update clinic_openings set created_by = replace(created_by, @userId, ''),
      onboarded_by = replace(onboarded_by, @userId, '')
    where created_by = @userId or onboarded_by = @userId
  `);

  return {
    find: (organizationId: string) => select.get(organizationId),
    /** The clinics that were opened for the user since then, the first one first. */
    since: (userId: string, time: string) => selectSince.all(userId, time),
    /** The clinics that the user opened, for themselves or for others. */
    onboardedBy: (userId: string): string[] => selectOnboarded.all(userId),
    add: (opening: ClinicOpening) => void insert.run(opening),
    forgetClinic: (organizationId: string) => void remove.run(organizationId),
    /** Blanks the user, and nobody else: an operator still looks after a clinic whose first owner has left. */
    forgetUser: (userId: string) => void blankUser.run({ userId }),
  };
});
