import { perStore } from '../store/perStore.ts';

/** A made-up person in a disguised copy. Only those with an e-mail address have an account. */
export type CopiedPerson = { job_id: string; user_id: string; email: string | null; roles: string };

/** The people whom a job has made up. They are deleted with its copies. */
export const copiedPeopleOf = perStore(({ sqlite }) => {
  // Somebody who needs no account in one copied clinic may need one in the next, as its only owner.
  const insert = sqlite.prepare<CopiedPerson>(`
    insert into copied_people values (@job_id, @user_id, @email, @roles)
    on conflict (job_id, user_id) do update set email = excluded.email, roles = excluded.roles
    where copied_people.email is null and excluded.email is not null
  `);
  const select = sqlite.prepare<[string], CopiedPerson>('select * from copied_people where job_id = ?');
  const selectUser = sqlite.prepare<[string]>('select 1 from copied_people where user_id = ?');
  const remove = sqlite.prepare<CopiedPerson>(
    'delete from copied_people where job_id = @job_id and user_id = @user_id',
  );
  return {
    /** False if nothing changed: the person was there already, and didn't get an address now. */
    add: (person: CopiedPerson): boolean => insert.run(person).changes > 0,
    of: (jobId: string): CopiedPerson[] => select.all(jobId),
    has: (userId: string): boolean => selectUser.get(userId) !== undefined,
    remove: (person: CopiedPerson): void => void remove.run(person),
  };
});
