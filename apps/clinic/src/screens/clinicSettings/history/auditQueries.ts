import type { AuditTimelinePage } from '@quorvelane/domain/auditEntries';
import { type InfiniteData, useInfiniteQuery, useQuery } from '@tanstack/react-query';
import { useIsFocused } from 'expo-router';
import { useState } from 'react';
import { trpc } from '#/library/api/trpc';
import { usePermissionChecker } from '#/library/permissions/permissionChecker';
import { isTrulyOffline$ } from '#/library/session/offline';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { UserFacingError } from '#/utils/UserFacingError';
import { readTimelinePage } from './model/timeline';

const PAGE_SIZE = 100;

/** These queries fetch by themselves only if the screen was opened online, and while it is focused. */
const useFetchConditions = () => {
  const [wasOnline] = useState(() => !isTrulyOffline$.peek());
  return { wasOnline, subscribed: useIsFocused() };
};

/** The history of the selected clinic, page by page. */
export const useAuditLogs = () => {
  const { organizationId } = useNullableOrganization();
  const { wasOnline, subscribed } = useFetchConditions();
  const rights = usePermissionChecker()?.resolved;
  return useInfiniteQuery({
    // Permissions are part of the key, since they decide which rows and prices the server sends.
    queryKey: ['audit-logs', 'timeline', organizationId, rights],
    queryFn: ({ client, queryKey, pageParam }) => {
      if (!organizationId) throw new UserFacingError('لا توجد عيادة محددة');
      return readTimelinePage({
        cursor: pageParam,
        known: client.getQueryData<InfiniteData<AuditTimelinePage>>(queryKey),
        fetchPage: (cursor) => trpc.audit.timeline.query({ organizationId, cursor, limit: PAGE_SIZE }),
      });
    },
    initialPageParam: null as string | null,
    getNextPageParam: ({ nextCursor }) => nextCursor,
    enabled: organizationId !== null && wasOnline,
    subscribed,
    // Cached for good, so that members who come back find the place where they were.
    gcTime: Number.POSITIVE_INFINITY,
    // Needless: `readTimelinePage` returns known pages as the same objects.
    structuralSharing: false,
  });
};

/** One entry of the history. */
export const useAuditLogDetails = (auditLogId: string | null | undefined) => {
  const { organizationId } = useNullableOrganization();
  const { wasOnline, subscribed } = useFetchConditions();
  return useQuery({
    queryKey: ['audit-log', auditLogId, organizationId],
    queryFn: () =>
      organizationId && auditLogId ? trpc.audit.get.query({ organizationId, auditLogId, format: 'native' }) : null,
    enabled: Boolean(organizationId && auditLogId) && wasOnline,
    subscribed,
  });
};

/** The member who made a change, as the clinic knows them today. */
export const useAuditLogUserInfo = (userOrgAssociationId: string | null | undefined) => {
  const { organizationId } = useNullableOrganization();
  const { wasOnline, subscribed } = useFetchConditions();
  return useQuery({
    queryKey: ['audit-log-user-info', userOrgAssociationId, organizationId],
    queryFn: () =>
      organizationId && userOrgAssociationId
        ? trpc.audit.userInfo.query({ organizationId, userOrgAssociationId })
        : null,
    enabled: Boolean(organizationId && userOrgAssociationId) && wasOnline,
    subscribed,
  });
};
