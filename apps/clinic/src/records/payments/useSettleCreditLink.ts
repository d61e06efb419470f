import { useAddress } from '#/library/lists/urlState/address';
import { useLinkedAction } from '#/library/lists/urlState/useLinkedAction';
import { useArchivedPatientStatus } from '../patients/archive/ArchivedPatientScope';
import { CREDIT_READ_ABILITY } from './credit/usePatientBalance';
import { usePatientQuickPayment } from './PatientQuickPaymentProvider';
import { ADD_PAYMENTS } from './takePayment';

export const ACTION_PARAM = 'action';
export const SETTLE_CREDIT_ACTION = 'settleCredit';
const ABILITIES = [ADD_PAYMENTS, CREDIT_READ_ABILITY];

/** Opens the settlement of the patient's credit when a link to the page asks for it. */
export const useSettleCreditLink = () => {
  const { openSettle } = usePatientQuickPayment();
  const address = useAddress();
  const isKnown = useArchivedPatientStatus() !== 'pending';
  // Until it is known whether the patient is archived, nothing is allowed, and the link would be used up for nothing.
  const isFocused = isKnown && address.isFocused;
  useLinkedAction(
    { ...address, isFocused },
    {
      param: ACTION_PARAM,
      value: SETTLE_CREDIT_ACTION,
      abilities: ABILITIES,
      run: openSettle,
    },
  );
};
