/*
 * Defines the keys of the filter for blocked times and resolves a list of them into the members
 * whose times are shown. Toggling and normalizing both keep `none` from standing beside other
 * keys, and resolving lets it win if it does.
 */
import { COLLEAGUE_ROLES, type ColleagueRole } from '@quorvelane/domain/permissions/roles';
import type { BlockedPeriodsScope } from './calendarScopes';

// The keys of the filter of blocked times: "none" hides all, the others name whose times are shown.
export const BLOCKED_NONE_KEY = 'none';
export const BLOCKED_ROLE_PREFIX = 'role.';
export const BLOCKED_MEMBER_PREFIX = 'member.';
/** Stands for the times in which the whole clinic is closed. */
export const BLOCKED_ORG_WIDE_KEY = `${BLOCKED_MEMBER_PREFIX}__null__`;

export const blockedRoleKey = (role: ColleagueRole) => `${BLOCKED_ROLE_PREFIX}${role}`;
export const blockedMemberKey = (memberId: string | null) =>
  memberId === null ? BLOCKED_ORG_WIDE_KEY : `${BLOCKED_MEMBER_PREFIX}${memberId}`;

/**
 * Null for `memberIds` means no restriction, unlike an empty list, which names no one.
 */
export const UNFILTERED_BLOCKED_SCOPE: BlockedPeriodsScope = { hidden: false, memberIds: null, includeOrgWide: true };

type Keys = readonly string[] | null | undefined;
type Member = { id: string; roles?: readonly string[] | null };

export const resolveBlockedPeriodsScope = (keys: Keys, members: readonly Member[]): BlockedPeriodsScope => {
  if (!keys?.length) return UNFILTERED_BLOCKED_SCOPE;
  if (keys.includes(BLOCKED_NONE_KEY)) return { hidden: true, memberIds: [], includeOrgWide: false };
  const memberIds = keys.flatMap((key) => {
    // Has to come before the check of the prefix, which this key shares; otherwise `__null__`
    // would be taken for a member's id.
    if (key === BLOCKED_ORG_WIDE_KEY) return [];
    if (key.startsWith(BLOCKED_MEMBER_PREFIX)) return [key.slice(BLOCKED_MEMBER_PREFIX.length)];
    const role = COLLEAGUE_ROLES.find((candidate) => key === blockedRoleKey(candidate));
    // A key that fits no known role adds no one, so `role.owner` alone gives an empty list and not
    // the unfiltered scope.
    return role ? members.filter(({ roles }) => roles?.includes(role)).map(({ id }) => id) : [];
  });
  return { hidden: false, memberIds: [...new Set(memberIds)], includeOrgWide: keys.includes(BLOCKED_ORG_WIDE_KEY) };
};

/** The keys after one was toggled. "none" excludes all others. */
export const toggleBlockedPeriodsKey = (current: readonly string[], key: string, isOn: boolean): string[] => {
  if (key === BLOCKED_NONE_KEY) return isOn ? [key] : [];
  // The toggled key is removed too, so switching it on twice cannot duplicate it.
  const others = current.filter((other) => other !== BLOCKED_NONE_KEY && other !== key);
  return isOn ? [...others, key] : others;
};

/**
 * A set made from null or undefined is empty, so missing keys give an empty list.
 */
export const normalizeBlockedPeriods = (keys: Keys): string[] =>
  keys?.includes(BLOCKED_NONE_KEY) ? [BLOCKED_NONE_KEY] : [...new Set(keys)];
