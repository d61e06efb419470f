import type { DirectoryClinic } from '@quorvelane/superadmin-db/answers';
import { useQuery } from '@tanstack/react-query';
import { trpc } from '#/library/api/trpc';
import type { Page, PageRequest } from '#/library/lists/paging/createPageReader';
import { usePagination } from '#/library/lists/paging/usePagination';

export const CLINIC_DIRECTORY_PAGE_SIZE = 50;
export const CLINIC_DIRECTORY_QUERY_KEY = ['platform', 'organizations', 'directory'] as const;
/** Begins the keys of the list, which `usePagination` makes. */
export const CLINIC_DIRECTORY_LIST_KEY = [
  'pagination',
  CLINIC_DIRECTORY_PAGE_SIZE,
  ...CLINIC_DIRECTORY_QUERY_KEY,
] as const;

const { directory } = trpc.platform.organizations;

/** The clinics that the operator may see, page by page. Unless `enabled`, it is empty and requests nothing. */
export const useClinicDirectory = (typed: string, enabled = true) => {
  const term = typed.trim();
  const load = async ({ cursor, pageSize, signal }: PageRequest): Promise<Page<DirectoryClinic>> => {
    if (!enabled) return { items: [], nextCursor: undefined };
    const input = { ...(term && { term }), limit: pageSize, offset: cursor };
    const { data } = await directory.query(input, { signal });
    return { items: data, nextCursor: data.length < pageSize ? undefined : cursor + data.length };
  };
  return usePagination({
    key: [...CLINIC_DIRECTORY_QUERY_KEY, term, enabled],
    pageSize: CLINIC_DIRECTORY_PAGE_SIZE,
    load,
  });
};

/** One clinic of the directory; null if it doesn't exist, or the operator may not see it. */
export const useClinicDirectoryEntry = (organizationId: string) =>
  useQuery({
    queryKey: [...CLINIC_DIRECTORY_QUERY_KEY, 'entry', organizationId],
    queryFn: async () => (await directory.query({ organizationId, limit: 1 })).data[0] ?? null,
    retry: false,
    placeholderData: undefined,
  });
