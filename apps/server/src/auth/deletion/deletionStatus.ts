/*
 * Works out how far the deletion of an account has come and which clinics would go with it, anew
 * on each call and without writing anything. A stored schedule outranks a code that is still
 * awaited.
 */
import { DAY_MS } from '@quorvelane/domain/durations';
import type { Services } from '../../services.ts';
import { addressOf, type Contact } from '../contacts.ts';
import { oneTimeCodesOf } from '../oneTimeCodes.ts';
import { accountDeletionsOf } from './accountDeletions.ts';
import { type SoleOwnedClinic, soleOwnedClinics } from './soleOwnedClinics.ts';

export type AccountDeletionStatus = {
  state: 'none' | 'awaiting_confirmation' | 'scheduled';
  scheduledFor: string | null;
  /**
   * Whole days, rounded down: scheduled at 10:20, the time is 11:00 thirty days on, so this is 30
   * until 11:00 and 29 after it. Once the time has passed it stays 0.
   */
  daysRemaining: number | null;
  soleOwnedOrganizations: SoleOwnedClinic[];
  /** Always null here: the application shows what another server may name. */
  blockedReason: string | null;
};

/** Where the code that confirms a deletion goes. */
export const deletionContact = ({ accounts }: Services, userId: string): Contact => {
  const { email, phone } = accounts.requireAccount(userId);
  return email ? { email } : { phone: phone ?? '' };
};

export const deletionStatus = (services: Services, userId: string): AccountDeletionStatus => {
  const { store } = services;
  const scheduledFor = accountDeletionsOf(store).find(userId)?.scheduled_for ?? null;
  // Looked up by the address that `deletionContact` chooses, so both must agree on email before
  // phone.
  const isAwaited = oneTimeCodesOf(store).isAwaited('account_deletion', addressOf(deletionContact(services, userId)));
  return {
    state: scheduledFor ? 'scheduled' : isAwaited ? 'awaiting_confirmation' : 'none',
    scheduledFor,
    daysRemaining: scheduledFor ? Math.max(0, Math.floor((Date.parse(scheduledFor) - Date.now()) / DAY_MS)) : null,
    soleOwnedOrganizations: soleOwnedClinics(services, userId),
    blockedReason: null,
  };
};
