/*
 * Checks which assignee pills are offered and where the groups are divided, by writing each pill
 * as its text, with a bar if a divider follows.
 */
import { expect, it } from 'vitest';
import { buildAssigneePillItems } from './assigneePills';

/**
 * The default replaces only undefined, so passing null makes a member without a name.
 */
const member = (id: string, first_name: string | null = id) => ({
  id,
  user_id: id,
  first_name,
  last_name: null,
  roles: [],
});
const sources = {
  members: [member('me'), member('omar'), member('new', null)],
  roleBundles: ['doctor'],
  viewerMembershipId: 'me',
  canSeeNonOwn: true,
} as const;

// In the second row the viewer is the sole member, so the last group is the unassigned pill and
// gets no bar.
it.each([
  [{}, ['مهامي |', 'غير معيّنة |', 'كل الأطباء |', 'omar', '(بدون اسم)']],
  [{ members: [member('me')], roleBundles: [] }, ['مهامي |', 'غير معيّنة']],
  [{ canSeeNonOwn: false, roleBundles: [] }, ['مهامي']],
  [{ viewerMembershipId: null, roleBundles: [] }, ['غير معيّنة |', 'me', 'omar', '(بدون اسم)']],
])('with %j offers the pills %j, with dividers between groups', (change, offered) => {
  const items = buildAssigneePillItems({ ...sources, ...change });
  const say = ({ textLabel, label, isFollowedByDivider }: (typeof items)[number]) =>
    `${textLabel ?? label}${isFollowedByDivider ? ' |' : ''}`;
  expect(items.map(say)).toEqual(offered);
});
