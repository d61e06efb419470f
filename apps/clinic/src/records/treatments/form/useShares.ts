import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useForm } from 'react-final-form';
import { changeValues } from '../../../components/forms/fieldKit/changeValues';
import { useUser } from '../../../library/user/userContext';
import { recallShares, rememberShares } from './shareMemory';
import { DEFAULT_PROFIT_SHARE, type TreatmentRecord } from './treatmentRecord';

const PROFIT = 'assigned_organization_member_profit_share';
const EXPENSE = 'assigned_organization_member_expense_share';

type Options = {
  opened: TreatmentRecord;
  doctorId: string | null | undefined;
  /** A new treatment takes the shares that its doctor had in the last one. */
  isRemembering: boolean;
};

/** The doctor's two shares: the one of the expenses may follow the other, and both are remembered for each doctor. */
export const useShares = ({ opened, doctorId, isRemembering }: Options) => {
  const form = useForm<TreatmentRecord>();
  const { userId } = useUser();
  const [isSame, setIsSame] = useState((opened[EXPENSE] ?? 0) === (opened[PROFIT] ?? DEFAULT_PROFIT_SHARE));
  const isOpening = useRef(true);

  const fillIn = useEffectEvent(async (id: string, isStale: () => boolean) => {
    const isOpened = id === opened.assigned_organization_member_id;
    const isFirst = isOpening.current && isOpened;
    // Nobody gives their own work away by leaving a slider alone.
    const shares = await recallShares(userId, id, isOpened ? DEFAULT_PROFIT_SHARE : 0);
    if (isStale()) return;
    isOpening.current = false;
    // Whoever opened the form knows better.
    if (isFirst && opened[PROFIT] !== DEFAULT_PROFIT_SHARE) return;
    setIsSame(shares.isSame);
    const values = { [PROFIT]: shares.profit, [EXPENSE]: shares.expense };
    // What a form opens with is nothing that one could lose by closing it.
    if (isFirst) form.initialize({ ...form.getState().initialValues, ...values });
    else changeValues(form, values);
  });
  useEffect(() => {
    if (!isRemembering || !doctorId) return;
    let isOver = false;
    void fillIn(doctorId, () => isOver);
    return () => {
      isOver = true;
    };
  }, [isRemembering, doctorId]);

  const remember = (shares: Parameters<typeof rememberShares>[2]) => {
    if (doctorId) void rememberShares(userId, doctorId, shares);
  };
  return {
    isSame,
    chooseProfit: (share: number) => {
      if (isSame) form.change(EXPENSE, share);
      if (isRemembering) remember({ profit: share });
    },
    chooseExpense: (share: number) => {
      setIsSame(false);
      if (isRemembering) remember({ expense: share, isSame: false });
    },
    follow: (isFollowing: boolean) => {
      setIsSame(isFollowing);
      if (isFollowing) form.change(EXPENSE, form.getFieldState(PROFIT)?.value ?? DEFAULT_PROFIT_SHARE);
      remember({ isSame: isFollowing, ...(isRemembering && { expense: form.getFieldState(EXPENSE)?.value ?? 0 }) });
    },
  };
};
