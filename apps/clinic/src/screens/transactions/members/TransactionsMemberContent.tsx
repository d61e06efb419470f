/*
 * Assembles the account page of one member: it gathers rights, address state and live data into a
 * single context value, and the tabs, balance cards and payout layer work from that. The page
 * value carries the actions too, so a tab can open the payout for a given treatment while the
 * layer itself is mounted once, here. The switch for unrealized shares sits in the address state
 * and also reaches the layer, so the payout is opened on the same basis as the page.
 */
import { Suspense, useMemo, useState } from 'react';
import { useLazyLayer } from '#/components/layers/useLazyLayer';
import { lazyPart } from '#/components/lazyPart';
import type { TabDescriptor } from '#/components/tabs/SwipeableTabContent';
import { useLiveQuery } from '#/library/data/liveQueries';
import { useUrlState } from '#/library/lists/urlState/useUrlState';
import { useDefaultCurrency } from '#/library/locale/clinicCurrencies';
import { useCanAll } from '#/library/permissions/useCan';
import { useOrganization } from '#/library/user/organizationContext';
import { useUser } from '#/library/user/userContext';
import { DoctorFace } from '#/records/team/DoctorFace';
import { treatmentFinancialsAbility } from '#/records/treatments/treatmentAbilities';
import { getFullName } from '#/utils/getFullName';
import { AccountPage } from '../accounts/AccountPage';
import { useAccountTabs } from '../accounts/useAccountTabs';
import { MemberTabBalanceCards } from './balance/MemberTabBalanceCards';
import { createBuildMemberTreatmentTypeIdsQuery } from './createBuildMemberTreatmentTypeIdsQuery';
import { PAY_MEMBERS, readMemberMoney, useCanPayMember } from './memberAbilities';
import { type MemberTab, memberPageParsers } from './memberPage';
import { MemberTransactionsTab } from './payments/MemberTransactionsTab';
import { MemberTreatmentsTab } from './treatments/MemberTreatmentsTab';
import { useEmptyMemberTabs } from './useEmptyMemberTabs';
import { MemberPageProvider, type TreatmentToPay } from './useMemberPage';

/**
 * The module is imported only when the layer is first rendered. It has a named export, so it is
 * wrapped as the default one that lazy loading expects.
 */
const MemberPayoutLayer = lazyPart(async () => ({
  default: (await import('./quickPayout/MemberPayoutLayer')).MemberPayoutLayer,
}));

type Tab = Omit<TabDescriptor, 'getHref'> & { key: MemberTab };

const memberTabs: readonly Tab[] = [
  { key: 'treatments', label: 'المعالجات', Component: MemberTreatmentsTab },
  { key: 'transactions', label: 'الدفعات', Component: MemberTransactionsTab },
];

type Member = { id: string; user_id: string | null; first_name: string | null; last_name: string | null };

/**
 * The ids of the treatment types found for the member. Until the query answers the result is an
 * empty array, which callers can't tell from a member without types.
 */
const useTreatmentTypeIds = (memberId: string) => {
  const build = useMemo(() => createBuildMemberTreatmentTypeIdsQuery(memberId), [memberId]);
  const { data } = useLiveQuery(build, 'member:treatment-types', { canWait: true });
  // Rows without a type are dropped, since flatMap flattens the empty array away: "implant" and
  // null give just "implant". The memo keeps the same array until the data changes; otherwise the
  // page value below would be new on every render.
  return useMemo(() => (data ?? []).flatMap(({ treatment_type_id: id }) => id ?? []), [data]);
};

/** What a member earns by treatments, and what the clinic has paid of that. */
export function TransactionsMemberContent({ member }: { member: Member }) {
  const { id } = member;
  const { organizationId } = useOrganization();
  const isViewingSelf = useUser().userId === member.user_id;
  const [state, setState] = useUrlState(memberPageParsers, organizationId);
  const canPayMember = useCanPayMember(id);
  // The balance also takes the right to read prices, from which a member's share can be calculated.
  const canSeeOverview = useCanAll([readMemberMoney(isViewingSelf), treatmentFinancialsAbility(isViewingSelf)]).ok;
  const allowedTypeIds = useTreatmentTypeIds(id);
  const completelyEmptyTabs = useEmptyMemberTabs(id, state);
  const defaultCurrency = useDefaultCurrency();
  // isWanted decides whether the layer is mounted at all, and isOpen is then passed to it, so the
  // two are not interchangeable.
  const { open, close, isOpen, isWanted } = useLazyLayer();
  // The treatment from which the payout was opened, or undefined when it was opened for the member
  // in general.
  const [paidFirst, setPaidFirst] = useState<TreatmentToPay>();
  // Uses "||" rather than "??" so that an empty name gets the fallback as well.
  const memberName = getFullName(member) || '(مجهول الاسم)';
  // Memoized because a new object would re-render every reader of the context. setPaidFirst may be
  // left out of the dependencies, as React keeps state setters stable.
  const page = useMemo(
    () => ({
      memberId: id,
      memberName,
      isViewingSelf,
      state,
      setState,
      // The updater form flips the current value instead of the one captured when the page value
      // was built.
      toggleUnrealized: () => setState(({ unrealized }) => ({ unrealized: !unrealized })),
      allowedTypeIds,
      canSeeOverview,
      completelyEmptyTabs,
      canPayMember,
      // Called without a treatment, it clears the one chosen earlier, so an old preselection
      // doesn't return. That is why the payment button wraps the call in a function: passed
      // directly, it would receive the press event as the treatment.
      openPayout: (treatment?: TreatmentToPay) => {
        setPaidFirst(treatment);
        open();
      },
    }),
    [
      id,
      memberName,
      isViewingSelf,
      state,
      setState,
      completelyEmptyTabs,
      allowedTypeIds,
      canSeeOverview,
      canPayMember,
      open,
    ],
  );
  // The base path has to agree with the one TransactionsMemberLayout gives to AccountLayout, and
  // the parsers with those that read the state above.
  const tabs = useAccountTabs({
    basePath: `/transactions/members/${id}`,
    tabs: memberTabs,
    parsers: memberPageParsers,
  });
  return (
    <MemberPageProvider value={page}>
      <AccountPage
        name={memberName}
        face={<DoctorFace userId={member.user_id} name={memberName} className="size-9" />}
        tabs={tabs}
        entityId={id}
        // Members who may not pay themselves get no disabled button on their own account.
        payment={
          isViewingSelf && !canPayMember ? undefined : { ability: PAY_MEMBERS, onPress: () => page.openPayout() }
        }
        renderBalance={(tab) => <MemberTabBalanceCards tab={tab as MemberTab} />}
      />
      {isWanted && (
        <Suspense fallback={null}>
          <MemberPayoutLayer
            about={memberName}
            memberId={id}
            organizationId={organizationId}
            defaultCurrency={defaultCurrency}
            includeUnrealized={state.unrealized}
            preselect={paidFirst}
            isOpen={isOpen}
            onClose={close}
          />
        </Suspense>
      )}
    </MemberPageProvider>
  );
}
