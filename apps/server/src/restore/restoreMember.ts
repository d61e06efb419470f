import { type MemberRole, parseRoles } from '@quorvelane/domain/permissions';
import type { StoredRow } from '@quorvelane/domain/tables';
import { ApiError } from '../procedures/ApiError.ts';
import { rightsOf } from '../rights/rightsOf.ts';
import type { Services } from '../services.ts';
import { applyChange } from '../sync/applyChange.ts';
import { Refusal } from '../sync/upload/Refusal.ts';
import { readChange } from '../sync/upload/readChange.ts';
import { changeMember } from '../team/changeMember.ts';
import { setDisabledAs, setRolesAs } from '../team/judgedChanges.ts';
import { changedAt, deletedRowsOf } from './deletedRows.ts';

type Returned = { table_name: string; id: string; value: Record<string, unknown> };
type Membership = StoredRow<'user_organization_associations'>;

/**
 * Somebody who joined after the copy has lost their account with it, but their work is on all devices, and can't return
 * without the member whom it names. They come back disabled: an owner decides who gets into the clinic.
 */
const addFormerMember = (services: Services, userId: string, membership: Membership): boolean => {
  const { rows, store } = services;
  const { id, user_id, organization_id, roles } = membership;
  if (!user_id || !organization_id || !rightsOf(rows, userId, organization_id)) return false;
  if (deletedRowsOf(store).has('user_organization_associations', id, membership)) return true;
  if (rows.find('user_organization_associations', { user_id, organization_id }).length > 0) return false;
  const now = new Date().toISOString();
  const times = { created_at: membership.created_at ?? now, updated_at: membership.updated_at ?? now };
  const row = { user_id, organization_id, roles, disabled_at: membership.disabled_at ?? now, ...times };
  changeMember(services, { userId }, { userId: user_id, organizationId: organization_id }, [
    { table: 'user_organization_associations', id, row },
  ]);
  return true;
};

/** Whoever was taken out since the copy, or got other roles, would else have their former rights again. */
const changeAgain = (services: Services, userId: string, stored: Membership, returned: Membership): boolean => {
  if (changedAt(returned) <= changedAt(stored)) return true;
  const actor = rightsOf(services.rows, userId, stored.organization_id ?? '');
  if (!actor) return false;
  if (returned.roles !== stored.roles && !stored.disabled_at) {
    setRolesAs(services, actor, stored.id, parseRoles(returned.roles) as MemberRole[]);
  }
  if (returned.disabled_at && !stored.disabled_at) setDisabledAs(services, actor, stored.id, true);
  return true;
};

/** The name of a former member whose account is lost. */
const addFormerName = (services: Services, userId: string, profile: StoredRow<'user_profiles'>): boolean => {
  const { accounts, rows } = services;
  const { id, user_id } = profile;
  if (!user_id || accounts.findAccount({ id: user_id })) return false;
  if (rows.find('user_profiles', { user_id }).length > 0) return true;
  const isColleague = rows
    .find('user_organization_associations', { user_id })
    .some(({ organization_id }) => rightsOf(rows, userId, organization_id ?? ''));
  if (isColleague)
    applyChange(services, null, { table: 'user_profiles', id, row: { ...profile, avatar_file_id: null } });
  return isColleague;
};

/**
 * Takes back what a device knows of a colleague. Only the server's own procedures write such rows, so they come back by
 * these, with the rights of who sends them. Returns whether that is done; undefined for all other tables.
 */
export const restoreMember = (services: Services, userId: string, kept: Returned): boolean | undefined => {
  const { table_name, id, value } = kept;
  if (table_name !== 'user_organization_associations' && table_name !== 'user_profiles') return undefined;
  if (table_name === 'user_profiles' && value.user_id === userId) return undefined;
  try {
    const change = { ...kept, row_id: id, operation: 'insert', client_change_id: 0 } as const;
    const row = { ...readChange(change).values, id };
    return services.store.transaction(() => {
      if (table_name === 'user_profiles') return addFormerName(services, userId, row as StoredRow<'user_profiles'>);
      const stored = services.rows.read(table_name, id);
      return stored
        ? changeAgain(services, userId, stored, row as Membership)
        : addFormerMember(services, userId, row as Membership);
    });
  } catch (error) {
    if (error instanceof ApiError || error instanceof Refusal) return false;
    throw error;
  }
};
