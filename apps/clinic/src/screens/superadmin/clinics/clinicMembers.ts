/*
 * Reads clinics and their members for the team screens, and changes whether a member is disabled.
 * The query keys share the beginning "platform", "teamMembers", so they can be refreshed together,
 * and the queries are subscribed only while their screen has the focus. After a change, the member
 * list of that one clinic is invalidated, which makes an open panel read the stored state again.
 */
import { isUsableUserSearchTerm } from '@quorvelane/phone/userSearch';
import { useQuery } from '@tanstack/react-query';
import { useIsFocused } from 'expo-router';
import { trpc } from '#/library/api/trpc';
import { queryClient } from '#/library/signedIn/queryClient';
import { useConsoleChange } from '../frame/useConsoleChange';

export const CLINIC_LIST_QUERY_KEY = ['platform', 'teamMembers', 'listClinics'] as const;
export const CLINIC_MEMBERS_QUERY_KEY = ['platform', 'teamMembers', 'members'] as const;
/**
 * A missing or empty id gives the key "none", whose query stays disabled in `useClinicMembers`.
 */
export const clinicMembersQueryKey = (orgId: string | null | undefined) =>
  [...CLINIC_MEMBERS_QUERY_KEY, orgId || 'none'] as const;

/** The clinics whose members the operator may see. */
export const useClinicList = (enabled: boolean) =>
  useQuery({
    queryKey: CLINIC_LIST_QUERY_KEY,
    queryFn: () => trpc.platform.teamMembers.listClinics.query({}),
    enabled,
    subscribed: useIsFocused(),
  });

/**
 * Trims before making the key, so "x" and " x " share one cached answer. A term that isn't usable
 * sends nothing, even when `enabled` is true.
 */
export const useClinicSearch = (typed: string, enabled: boolean) => {
  const term = typed.trim();
  return useQuery({
    queryKey: ['platform', 'teamMembers', 'searchClinics', term],
    queryFn: () => trpc.platform.teamMembers.searchClinics.query({ term }),
    enabled: enabled && isUsableUserSearchTerm(term),
    subscribed: useIsFocused(),
  });
};

export const useClinicMembers = (orgId: string | null | undefined, enabled = true) =>
  useQuery({
    queryKey: clinicMembersQueryKey(orgId),
    // The fallback is there for the type: without an id, `enabled` is false.
    queryFn: () => trpc.platform.teamMembers.listMembers.query({ orgId: orgId ?? '' }),
    enabled: enabled && Boolean(orgId),
    // Without this, the members of the previous clinic would show while these are loading.
    placeholderData: undefined,
    subscribed: useIsFocused(),
  });

/** Disables a member of a clinic, or enables them again. */
export const useSetMemberDisabled = () =>
  useConsoleChange(
    (input: { orgId: string; membershipId: string; disabled: boolean }) =>
      trpc.platform.teamMembers.setMemberDisabled.mutate(input),
    ({ orgId }) => void queryClient.invalidateQueries({ queryKey: clinicMembersQueryKey(orgId) }),
  );
