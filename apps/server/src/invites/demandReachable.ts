import { ApiError } from '../procedures/ApiError.ts';
import { NO_CODES_TO_NUMBERS } from '../procedures/sendCodesFor.ts';
import type { Services } from '../services.ts';
import type { Invite } from './invitesFor.ts';

/**
 * Refuses an invitation to a number alone where no code reaches one: nobody could prove that the number is theirs.
 * Whether it is proven already isn't asked, since the answer would tell who has an account.
 */
export const demandReachable = (
  { outbox }: Pick<Services, 'outbox'>,
  { invited_email, invited_phone }: Partial<Invite>,
): void => {
  if (outbox.reachesPhones || invited_email || !invited_phone) return;
  throw new ApiError('BAD_REQUEST', {}, `${NO_CODES_TO_NUMBERS}، ولذلك يلزم بريد إلكتروني لهذه الدعوة.`);
};
