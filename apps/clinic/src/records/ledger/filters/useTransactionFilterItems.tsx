/*
 * Supplies the options of the pills for expense categories, beneficiaries and wallets. Categories
 * and members come from live queries, while the wallets are put together from the enabled
 * currencies, the custom wallets and the keys already chosen. The values carry a prefix for their
 * field, so that several groups can share one list of selected values and still be told apart.
 */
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

/** The clinic's categories of expenses. */
export const useCategoryItems = (): QuickActionPillGroupItem[] => {
  const { organizationId } = useOrganization();
  // Kept until the organization changes, so that the live query isn't handed a new function in
  // each render.
  const build = useMemo(() => createBuildExpenseCategoriesQuery(organizationId), [organizationId]);
  const { data } = useLiveQuery(build, 'expense-categories:list');
  // Until the query has data, only the entry for expenses without a category is there.
  return [
    ...(data ?? []).map(({ id, name, hex_color }) => ({
      value: CATEGORY_PREFIX + id,
      label: name ?? '',
      leading: <ColoredOptionIcon as={Tag} hexColor={hex_color} />,
    })),
    { value: UNCATEGORIZED_VALUE, label: '(غير مصنّفة)' },
  ];
};

/** The members whom the clinic pays, and former ones, whose payouts are still in the list. */
export const useBeneficiaryItems = (): QuickActionPillGroupItem[] => {
  const { userId } = useUser();
  const { organizationId } = useOrganization();
  const build = useMemo(() => createBuildOrganizationMembersListQuery(organizationId), [organizationId]);
  const { data } = useLiveQuery(build, 'organization:members-list');
  // The option is keyed by the member's id, not the user's, because the filter holds member ids.
  // Without data the list is empty, and the pill is then not offered.
  return sortMembers(data ?? [], userId).map((member) =>
    doctorPillOption({ key: member.id, userId: member.user_id, textValue: getFullName(member) }, MEMBER_PREFIX),
  );
};

/** The wallets of each currency: its default wallet, then the custom ones. */
export const useWalletItems = (chosenKeys: readonly string[]): QuickActionPillGroupItem[] => {
  const enabled: readonly string[] = useEnabledCurrencies();
  const { wallets } = useCustomWallets();
  const { defaultWalletLabel, customWalletLabel } = useWalletLabel();
  // A link may select the wallet of a currency that the clinic no longer uses.
  const chosen = chosenKeys.map(parseWalletKey).flatMap((key) => (key.kind === 'default' ? key.currency : []));
  // A set drops repeats and keeps the order of insertion. With TRY and USD enabled, custom wallets
  // in USD and EUR, and the default wallet of GBP chosen, it holds TRY, USD, EUR, GBP. Wallets
  // without a currency add nothing.
  const currencies = new Set([...enabled, ...wallets.flatMap(({ currency }) => currency || []), ...chosen]);
  // Archived wallets stay in the list with a suffix, as their transactions can still be listed. A
  // custom wallet is identified by its id, a default one by a key made from its currency.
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
