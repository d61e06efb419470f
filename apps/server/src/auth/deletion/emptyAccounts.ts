import { isBanned } from '../../operators/isBanned.ts';
import { platformGrantsOf } from '../../operators/platformGrants.ts';
import type { Services } from '../../services.ts';
import type { Contact } from '../contacts.ts';
import { factorsOf } from '../secondFactors/factors.ts';
import { forgetAccount } from './forgetAccount.ts';

/**
 * Whether nobody would miss the account: it has neither a clinic nor a name. Somebody opened it by signing in with
 * another number, address or Google account than usual. A ban must not end with it, and whoever has set up a second
 * factor wants it kept.
 */
export const isEmptyAccount = ({ rows, store }: Services, userId: string): boolean =>
  rows.find('user_organization_associations', { user_id: userId }).length === 0 &&
  rows.find('user_profiles', { user_id: userId }).every(({ first_name, last_name }) => !first_name && !last_name) &&
  !isBanned(rows, userId) &&
  !factorsOf(store).hasVerified(userId) &&
  !platformGrantsOf(store).isOperator(userId);

/** Whether another account needs the contact. From an empty one, it goes to whoever proves that it is theirs. */
export const isTaken = (services: Services, contact: Contact): boolean => {
  const owner = services.accounts.findAccount(contact);
  return owner !== undefined && !isEmptyAccount(services, owner.id);
};

/**
 * Deletes the empty account that stands in the way of somebody who has just proved, from within another one, that its
 * contact or linked account is theirs. Any other account stays.
 */
export const clearEmptyAccount = (services: Services, userId: string | undefined, provenBy: string): void => {
  if (userId && userId !== provenBy && isEmptyAccount(services, userId)) forgetAccount(services, userId);
};
