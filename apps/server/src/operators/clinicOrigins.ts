import { perStore } from '../store/perStore.ts';

export type ClinicOrigin = {
  organization_id: string;
  /** The owner for whom it was made: a ban of theirs closes it. */
  created_by: string | null;
  /** The operator who made it, and looks after it. */
  onboarded_by: string | null;
};

/** Where clinics come from. Not a column of `organizations`: every member's device receives those. */
export const clinicOriginsOf = perStore(({ sqlite }) => {
  sqlite.exec(`
    create table if not exists clinic_origins (
      organization_id text primary key,
      created_by text,
      onboarded_by text
    ) strict;
    create index if not exists clinic_origins_created on clinic_origins (created_by);
    create index if not exists clinic_origins_onboarded on clinic_origins (onboarded_by);
  `);
  const save = sqlite.prepare(
    'insert or replace into clinic_origins values (@organization_id, @created_by, @onboarded_by)',
  );
  const select = sqlite.prepare<[string], ClinicOrigin>('select * from clinic_origins where organization_id = ?');
  const createdBy = sqlite
    .prepare<[string], string>('select organization_id from clinic_origins where created_by = ?')
    .pluck();
  const onboardedBy = sqlite
    .prepare<[string], string>('select organization_id from clinic_origins where onboarded_by = ?')
    .pluck();
  const remove = sqlite.prepare('delete from clinic_origins where organization_id = ?');
  return {
    save: (origin: ClinicOrigin) => void save.run(origin),
    find: (organizationId: string) => select.get(organizationId),
    createdBy: (userId: string) => createdBy.all(userId),
    onboardedBy: (operatorId: string) => onboardedBy.all(operatorId),
    remove: (organizationId: string) => void remove.run(organizationId),
  };
});
