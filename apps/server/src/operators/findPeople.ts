import { foldEmail } from '@quorvelane/domain/foldEmail';
import { classifyUserSearchTerm } from '@quorvelane/phone/userSearch';
import type { UserSummary } from '@quorvelane/superadmin-db/answers';
import type { Store } from '../store/store.ts';
import { nameCondition } from './foldedNames.ts';

/** A list of more is no list that anybody reads; it would only be sent. */
const MOST_PEOPLE = 300;

type PersonRow = Omit<UserSummary, 'createdAt' | 'lastActivityAt' | 'isBanned'> & {
  createdAt: string;
  /** In seconds since the epoch. */
  lastActivityAt: number | null;
  isBanned: 0 | 1;
};

/** Numbers are stored without their "+". */
export const showPhone = (phone: string | null): string | null => phone && `+${phone}`;

/** The newest accounts for which the condition holds. What they did is looked up only for those that are answered. */
const select = (store: Store, condition: string, values: readonly string[], limit = MOST_PEOPLE): UserSummary[] => {
  const rows = store.sqlite.prepare<unknown[], PersonRow>(`
    select found.id as userId, first_name as firstName, last_name as lastName, email, phone,
      found.created_at as createdAt,
      (select max(max(renewed_at, coalesce(seen_at, 0))) from sessions where account_id = found.id) as lastActivityAt,
      exists (select 1 from user_bans where user_id = found.id) as isBanned
    from (
      select id, email, phone, created_at from accounts where ${condition} order by created_at desc limit ?
    ) as found
    left join user_profiles on user_profiles.user_id = found.id
    order by found.created_at desc
  `);
  return rows.all(...values, limit).map(({ phone, createdAt, lastActivityAt, isBanned, ...person }) => ({
    ...person,
    phone: showPhone(phone),
    createdAt: new Date(createdAt),
    lastActivityAt: lastActivityAt === null ? null : new Date(lastActivityAt * 1000),
    isBanned: isBanned === 1,
  }));
};

/**
 * Whom an operator looks for, the newest first. Whoever may not search by name must know the whole address or number:
 * nobody is found by a part of it.
 */
export const findPeople = (store: Store, term: string, { byName }: { byName: boolean }): UserSummary[] => {
  const searched = classifyUserSearchTerm(term);
  switch (searched.kind) {
    case 'email':
      return select(store, 'email = ?', [foldEmail(searched.email)]);
    case 'phone':
      return select(store, 'phone = ?', [searched.digits]);
    case 'name':
      return byName ? select(store, ...nameCondition(searched.text)) : [];
    case 'unusable':
      return [];
  }
};

export const newestPeople = (store: Store): UserSummary[] => select(store, 'true', []);

/** Leaves out those who have no account any more. */
export const readPeople = (store: Store, userIds: readonly string[]): UserSummary[] =>
  select(store, 'id in (select value from json_each(?))', [JSON.stringify(userIds)], userIds.length);
