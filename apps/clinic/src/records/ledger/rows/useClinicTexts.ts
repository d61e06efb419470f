import { useLiveQuery, useQueryStarter } from '#/library/data/liveQueries';
import { useOrganization } from '#/library/user/organizationContext';
import { createBuildDefaultWalletNamesQuery } from '#/records/money/wallets/defaultWalletNames';
import { createBuildOrgMemberCountQuery } from '#/records/team/memberQueries';
import { createBuildToothNumberingSystemQuery, toothNumberingSystemOf } from '#/records/teeth/toothNumberingSystem';

/**
 * How a clinic writes teeth and wallets, and whether it has to say who recorded something. Until all of it is known no
 * row is drawn: each would be drawn anew for every part of it.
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

/** Reads it while the rows are still being read: asked for with them, it would wait for all that they ask for. */
export const useStartClinicTexts = () => {
  const { organizationId } = useOrganization();
  const startQuery = useQueryStarter();
  startQuery(createBuildToothNumberingSystemQuery(organizationId), 'organization:toothNumbering');
  startQuery(createBuildDefaultWalletNamesQuery(organizationId), 'wallets:default-names');
  startQuery(createBuildOrgMemberCountQuery(organizationId), 'organization:member-count');
};
