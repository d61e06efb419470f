import { parseRoles, ROLE_DEFAULTS } from '@quorvelane/domain/permissions';
import type { Rows } from '../store/rows.ts';
import type { Store } from '../store/store.ts';
import { applyChanges, type RowChange } from '../sync/applyChange.ts';
import { withholdDependents } from '../team/withholdDependents.ts';
import { resolveRights } from './resolveRights.ts';

/**
 * What a role grants may change with a new version of the server. Members' rights are stored resolved, so those of all
 * are resolved anew when it starts with another table than last time. To be called in a transaction.
 */
export const followRoleTable = (store: Store, rows: Rows): void => {
  if (!store.replace('role_defaults', JSON.stringify(ROLE_DEFAULTS))) return;
  for (const { user_id, organization_id, roles } of rows.find('user_organization_associations', {})) {
    if (!user_id || !organization_id) continue;
    const overrides = rows.find('permission_overrides', { user_id, organization_id });
    const place = { userId: user_id, organizationId: organization_id };
    applyChanges({ store, rows }, null, withholdDependents(place, parseRoles(roles), overrides) as RowChange[]);
    resolveRights(rows, user_id, organization_id);
  }
  // Who may read overrides depends on the version, too. Writing them finds their readers anew.
  for (const override of rows.find('permission_overrides', {})) rows.write('permission_overrides', override);
};
