import { ApiError } from '../procedures/ApiError.ts';
import type { Operator } from '../procedures/base.ts';
import type { Services } from '../services.ts';
import { demandOver } from './demandOver.ts';

/** Refuses to let an operator ban an account, or lift its ban, that is gone, their own, or may do more than theirs. */
export const demandBannable = ({ accounts, store }: Services, caller: Operator, userId: string): void => {
  if (!accounts.findAccount({ id: userId })) throw new ApiError('NOT_FOUND', {}, 'لم يعد هذا الحساب موجودًا.');
  if (userId === caller.userId) throw new ApiError('FORBIDDEN', {}, 'لا يمكن لأحد أن يحظر حسابه الشخصي.');
  demandOver(store, caller.checker, userId);
};
