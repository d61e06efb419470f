import { closedToMembersOf, EVERYBODY, userScope } from '../store/bucketsOf.ts';
import type { Rows } from '../store/rows.ts';
import { type Audience, mayRead } from './readRights.ts';
import { rightsOf } from './rightsOf.ts';

/** The scopes of the buckets that a user's devices download, each with a test for the audiences that they belong to. */
export const scopesOf = (rows: Rows, userId: string): Map<string, (audience: Audience) => boolean> => {
  const memberships = rows.find('user_organization_associations', { user_id: userId, disabled_at: null });
  const scopes = new Map<string, (audience: Audience) => boolean>([
    [EVERYBODY, () => true],
    [userScope(userId), () => true],
  ]);
  for (const { organization_id: clinic } of memberships) {
    const viewer = clinic && !rows.read('organizations', clinic)?.banned_at && rightsOf(rows, userId, clinic);
    if (!viewer) continue;
    scopes.set(clinic, (audience) => {
      const closedTo = closedToMembersOf(audience);
      return closedTo
        ? memberships.every(({ organization_id }) => organization_id !== closedTo)
        : mayRead(audience, viewer);
    });
  }
  return scopes;
};
