import { useMemo } from 'react';
import type { TabDescriptor } from '#/components/tabs/SwipeableTabContent';
import type { UrlParsers } from '#/library/lists/urlState/UrlParser';
import { useOwnParams } from '#/library/lists/urlState/useOwnParams';
import { useRestoreUrlStateOnFocus } from '#/library/lists/urlState/useRestoreUrlStateOnFocus';
import { useOrganization } from '#/library/user/organizationContext';

type Options = {
  /** The account's address; those of its tabs begin with it. */
  basePath: string;
  tabs: readonly Omit<TabDescriptor, 'getHref'>[];
  /** The filters of all tabs, which the address holds. */
  parsers: UrlParsers;
};

/** The tabs of an account. Their links keep the filters, which are restored when somebody comes back to the account. */
export const useAccountTabs = ({ basePath, tabs, parsers }: Options): readonly TabDescriptor[] => {
  const { organizationId } = useOrganization();
  useRestoreUrlStateOnFocus({
    storageKey: `accountFilters.v1:${organizationId}:${basePath}`,
    parsers,
    clinicId: organizationId,
  });
  const text = JSON.stringify(useOwnParams(Object.keys(parsers), organizationId).own);
  return useMemo(
    () =>
      tabs.map((tab) => ({
        ...tab,
        getHref: () => ({ pathname: `${basePath}/${tab.key}`, params: JSON.parse(text) }),
      })),
    [tabs, basePath, text],
  );
};
