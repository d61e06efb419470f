import Tag from 'lucide-react-native/icons/tag';
import { useMemo } from 'react';
import { ARCHIVED_WALLET_SUFFIX } from '#/components/money/walletSelectItems';
import { ColoredOptionIcon } from '#/components/pills/ColoredOptionIcon';
import type { QuickActionPillGroupItem } from '#/components/pills/QuickActionPills.types';
import { useLiveQuery } from '#/library/data/liveQueries';
import { useEnabledCurrencies } from '#/library/locale/clinicCurrencies';
import { useOrganization } from '#/library/user/organizationContext';
import { sortMembers } from '#/library/user/sortMembers';
import { useUser } from '#/library/user/userContext';
import { createBuildExpenseCategoriesQuery } from '#/records/money/expenseCategories/createBuildExpenseCategoriesQuery';
import { useCustomWallets } from '#/records/money/wallets/useCustomWallets';
import { useWalletLabel } from '#/records/money/wallets/useWalletLabel';
import { defaultWalletKey, parseWalletKey } from '#/records/money/wallets/walletKeys';
import { doctorPillOption } from '#/records/team/doctorPillOption';
import { createBuildOrganizationMembersListQuery } from '#/records/team/memberQueries';
import { getFullName } from '#/utils/getFullName';
import { CATEGORY_PREFIX, MEMBER_PREFIX, UNCATEGORIZED_VALUE, WALLET_PREFIX } from '../transactionFilters';

/** What the clinic's expenses are filed under. */
export const useCategoryItems = (): QuickActionPillGroupItem[] => {
  const { organizationId } = useOrganization();
  const build = useMemo(() => createBuildExpenseCategoriesQuery(organizationId), [organizationId]);
  const { data } = useLiveQuery(build, 'expense-categories:list');
  return [
    ...(data ?? []).map(({ id, name, hex_color }) => ({
      value: CATEGORY_PREFIX + id,
      label: name ?? '',
      leading: <ColoredOptionIcon as={Tag} hexColor={hex_color} />,
    })),
    { value: UNCATEGORIZED_VALUE, label: '(غير مصنّفة)' },
  ];
};

/** Whom the clinic pays; former members too, for what they got is still there. */
export const useBeneficiaryItems = (): QuickActionPillGroupItem[] => {
  const { userId } = useUser();
  const { organizationId } = useOrganization();
  const build = useMemo(() => createBuildOrganizationMembersListQuery(organizationId), [organizationId]);
  const { data } = useLiveQuery(build, 'organization:members-list');
  return sortMembers(data ?? [], userId).map((member) =>
    doctorPillOption({ key: member.id, userId: member.user_id, textValue: getFullName(member) }, MEMBER_PREFIX),
  );
};

/** The wallets of each currency: the one that it has by itself, then those that the clinic made. */
export const useWalletItems = (chosenKeys: readonly string[]): QuickActionPillGroupItem[] => {
  const enabled: readonly string[] = useEnabledCurrencies();
  const { wallets } = useCustomWallets();
  const { defaultWalletLabel, customWalletLabel } = useWalletLabel();
  // A link can ask for the wallet of a currency that the clinic works with no longer.
  const chosen = chosenKeys.map(parseWalletKey).flatMap((key) => (key.kind === 'default' ? key.currency : []));
  const currencies = new Set([...enabled, ...wallets.flatMap(({ currency }) => currency || []), ...chosen]);
  return [...currencies].flatMap((currency) => [
    { value: WALLET_PREFIX + defaultWalletKey(currency), label: defaultWalletLabel(currency) },
    ...wallets
      .filter((wallet) => wallet.currency === currency)
      .map((wallet) => ({
        value: WALLET_PREFIX + wallet.id,
        label: customWalletLabel(wallet) + (wallet.archived_at ? ARCHIVED_WALLET_SUFFIX : ''),
      })),
  ]);
};
