/*
 * Goes through the precedence of `selectOrganization` as a table: remembered clinic, then the one
 * in use, then the first of the list. Each row also checks whether the remembered id is to be
 * replaced.
 */
import { describe, expect, it } from 'vitest';
import type { OrganizationSummary } from './organizationContext';
import { selectOrganization } from './selectOrganization';

const clinic = (id: string): OrganizationSummary => ({
  id,
  name: id,
  roles: ['doctor'],
  simulation: 'none',
  deletionScheduled: false,
  isBanned: false,
});
const [a, b, c] = [clinic('a'), clinic('b'), clinic('c')];

describe('the clinic that is worked in', () => {
  it.each([
    { name: 'the first at a first start', organizations: [a, b], resolved: 'a' },
    { name: 'the chosen one', organizations: [a, b], rememberedId: 'b', resolved: 'b' },
    { name: 'the one in use when the list turns round', organizations: [b, a], previous: a, resolved: 'a' },
    { name: 'the one in use while the list is read', organizations: undefined, previous: a, resolved: 'a' },
    { name: 'none without clinics', organizations: [], rememberedId: 'c', resolved: undefined },
    { name: 'none for a member who was shut out', organizations: [], previous: a, resolved: undefined },
    {
      name: 'another when the user has left the chosen one',
      organizations: [a, b],
      rememberedId: 'c',
      previous: c,
      resolved: 'a',
      repairedId: 'a',
    },
  ])('is $name', ({ organizations, rememberedId = null, previous, resolved, repairedId }) => {
    // Rows that name no remembered id pass null, as on a device where nothing was chosen yet.
    const choice = selectOrganization({ organizations, rememberedId, previous });
    expect(choice.resolved?.id).toBe(resolved);
    // Rows without `repairedId` expect undefined, meaning that nothing is rewritten. That includes
    // the remembered `c` with an empty list, while `c` against `[a, b]` is repaired to `a`.
    expect(choice.repairedId).toBe(repairedId);
  });
});
