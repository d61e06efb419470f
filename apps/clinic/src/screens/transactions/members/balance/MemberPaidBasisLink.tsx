/*
 * Fills the shared PaidBasisLink with the wording for members, explaining the two ways to assign a
 * payout to a period. A payout made in April for a share due in March counts in April by payment
 * date, and in March by work.
 */
import type { ComponentProps } from 'react';
import { PaidBasisLink } from '#/screens/transactions/accounts/balance/PaidBasisLink';
import type { PaidBasis } from '#/screens/transactions/accounts/balance/usePaidBasis';

const PAID_AT = {
  title: 'يُحتسب في الفترة التي سُدّدت فيها الدفعة',
  description: 'حتى لو كانت عن معالجة من فترةٍ سابقة.',
};
const LATER_PAYOUTS = 'قد يتغيّر المدفوع والمتبقي لشهرٍ ما بعد انقضائه، كلّما سُجّلت دفعة للطبيب عن معالجاته.';

type Props = Pick<ComponentProps<typeof PaidBasisLink>, 'children'> & {
  testID: string;
  paidBasis: PaidBasis;
  onPaidBasisChange: (basis: PaidBasis) => void;
  includeUnrealized: boolean;
};

/**
 * includeUnrealized is taken out of the spread because it only picks the wording: a share falls
 * due when treatment starts, or with each payment by the patient.
 */
export const MemberPaidBasisLink = ({ testID, includeUnrealized, ...choice }: Props) => (
  <PaidBasisLink
    {...choice}
    linkTestID={testID}
    testID="member-paid-basis-options"
    title="كيفية احتساب المدفوع للطبيب"
    lead="عند التصفية حسب فترة، المدفوع للطبيب خلالها…"
    copy={{
      paidAt: PAID_AT,
      work: {
        title: includeUnrealized
          ? 'يُحتسب في الفترة التي استحقّ فيها الطبيب حصّته كاملةً، أي عند بدء المعالجة'
          : 'يُحتسب في الفترة التي استحقّ فيها الطبيب حصّته، أي عند كلّ دفعة يسدّدها المريض عن المعالجة',
        description: LATER_PAYOUTS,
      },
    }}
  />
);
