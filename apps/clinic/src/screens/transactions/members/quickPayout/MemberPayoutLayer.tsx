/*
 * Connects the shared payment layer to the payouts of one member. `source` supplies the queries
 * for what is still owed and for the treatments to pay, along with the right to pay; validation
 * and saving use the member's own functions. On submit, the layer's items become the amounts by
 * treatment, and a success is tracked with the currency alone, a failure logged.
 */
import { useMemo } from 'react';
import { useSystem } from '#/library/data/liveQueries';
import { createLogger } from '#/library/logging/createLogger';
import { useTracking } from '#/library/tracking/useTracking';
import { createBuildMemberLeftQuery } from '#/records/money/memberShare/createBuildMemberLeftQuery';
import { useTreatmentViewer } from '#/records/treatments/list/useTreatmentViewer';
import {
  AccountPaymentLayer,
  type AccountPaymentProps,
} from '#/screens/transactions/accounts/quickPayment/AccountPaymentLayer';
import type { PayablesSource } from '#/screens/transactions/accounts/quickPayment/payables';
import { useCanPayMember } from '../memberAbilities';
import { createBuildMemberPayableTreatmentsQuery } from './createBuildMemberPayableTreatmentsQuery';
import { submitMemberQuickPayment } from './submitMemberQuickPayment';
import { validateMemberQuickPayment } from './validateMemberQuickPayment';

const logger = createLogger('MemberPayoutLayer');

type Props = AccountPaymentProps & { memberId: string; includeUnrealized: boolean };

/** Pays a member one amount, divided among the treatments of which a share is still owed. */
export function MemberPayoutLayer({ memberId, includeUnrealized, ...layer }: Props) {
  // Read without being taken out of `layer`, so the shared layer still receives it.
  const { organizationId } = layer;
  const { db } = useSystem();
  // A payout counts as cross-currency as soon as one item was entered in a currency other than its
  // own; items without an entered currency don't count.
  const { trackEvent } = useTracking();
  const viewer = useTreatmentViewer();
  const canPay = useCanPayMember(memberId);
  // Memoized because a new object on each render would hand the layer new query builders every
  // time.
  const source = useMemo<PayablesSource>(
    () => ({
      key: [organizationId, includeUnrealized, viewer],
      buildLeftQuery: createBuildMemberLeftQuery(memberId, includeUnrealized),
      // The layer's options come first, so the member, organization and viewer set here take
      // precedence over them.
      createBuildQuery: (options) =>
        createBuildMemberPayableTreatmentsQuery({ ...options, memberId, organizationId, includeUnrealized, viewer }),
      // The answer is the same for each treatment, as the right depends on who is paid and not on
      // what for.
      canPay: () => canPay,
      refusal: 'ليس لديك صلاحية تسديد دفعات لأعضاء الفريق',
    }),
    [memberId, organizationId, includeUnrealized, viewer, canPay],
  );
  return (
    <AccountPaymentLayer
      {...layer}
      account={{ kind: 'member', id: memberId }}
      source={source}
      validate={validateMemberQuickPayment}
      submit={({ items, ...details }) =>
        submitMemberQuickPayment(db, { treatmentAmountsById: items, memberId, ...details })
      }
      onPaid={({ currency, treatmentAmountsById: items }) =>
        trackEvent('transaction:member_payout_recorded', {
          currency,
          crossCurrency: items.some((item) => item.enteredCurrency && item.enteredCurrency !== item.currency),
        })
      }
      onFailure={(error) => logger.error('submit member payout failed', error)}
    />
  );
}
