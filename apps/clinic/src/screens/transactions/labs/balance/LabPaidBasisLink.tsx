/*
 * Gives the shared link for choosing the paid basis its wording for labs.
 */
import { PaidBasisLink } from '#/screens/transactions/accounts/balance/PaidBasisLink';
import type { PaidBasis } from '#/screens/transactions/accounts/balance/usePaidBasis';

/**
 * Keyed by basis. If 40 is paid in December for work charged in November, `paidAt` counts it in
 * December and `work` in November.
 */
const COPY = {
  paidAt: {
    title: 'يُحتسب في الفترة التي سُدّدت فيها الدفعة',
    description: 'حتى لو كانت عن عمل مخبري من فترةٍ سابقة.',
  },
  work: {
    title: 'يُحتسب في الفترة التي أُضيف فيها العمل المخبري',
    description: 'قد يتغيّر المدفوع والمتبقي لشهرٍ ما بعد انقضائه، كلّما سُجّلت دفعة للمخبر عن أعماله.',
  },
};

type Props = { testID: string; paidBasis: PaidBasis; onPaidBasisChange: (basis: PaidBasis) => void };

/**
 * The given `testID` goes to the link, while the options carry a fixed one.
 */
export const LabPaidBasisLink = ({ testID, ...choice }: Props) => (
  <PaidBasisLink
    {...choice}
    linkTestID={testID}
    testID="lab-paid-basis-options"
    title="كيفية احتساب المدفوع للمخبر"
    lead="عند التصفية حسب فترة، المدفوع للمخبر خلالها…"
    copy={COPY}
  />
);
