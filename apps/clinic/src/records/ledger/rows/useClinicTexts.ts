import { useLiveQuery, useQueryStarter } from '#/library/data/liveQueries';
import { useOrganization } from '#/library/user/organizationContext';
import { createBuildDefaultWalletNamesQuery } from '#/records/money/wallets/defaultWalletNames';
import { createBuildOrgMemberCountQuery } from '#/records/team/memberQueries';
import { createBuildToothNumberingSystemQuery, toothNumberingSystemOf } from '#/records/teeth/toothNumberingSystem';

/**
 * The clinic's settings that affect the text of all rows. Rows are rendered only once all of them are known: otherwise
 * each setting that arrives would render every row again.
 */
export const useClinicTexts = () => {
  const { organizationId } = useOrganization();
  const numbering = useLiveQuery(createBuildToothNumberingSystemQuery(organizationId), 'organization:toothNumbering');
  const names = useLiveQuery(createBuildDefaultWalletNamesQuery(organizationId), 'wallets:default-names');
  const members = useLiveQuery(createBuildOrgMemberCountQuery(organizationId), 'organization:member-count');
  return {
    areKnown: [numbering, names, members].every(({ isLoading }) => !isLoading),
    numberingSystem: toothNumberingSystemOf(numbering.data?.[0]),
  };
};

/**
 * Starts the queries of `useClinicTexts` early, while the rows are still loading. Started with the rows, they would
 * queue behind the rows' own queries.
 */
export const useStartClinicTexts = () => {
  const { organizationId } = useOrganization();
  const startQuery = useQueryStarter();
  startQuery(createBuildToothNumberingSystemQuery(organizationId), 'organization:toothNumbering');
  startQuery(createBuildDefaultWalletNamesQuery(organizationId), 'wallets:default-names');
  startQuery(createBuildOrgMemberCountQuery(organizationId), 'organization:member-count');
};
