import type { Services } from '../../services.ts';
import { forgetAccount } from './forgetAccount.ts';
import { removeClinic } from './removeClinic.ts';
import { soleOwnedClinics } from './soleOwnedClinics.ts';

/** Deletes an account for good, with the clinics that have no other owner. */
export const deleteAccount = async (services: Services, userId: string, signal: AbortSignal): Promise<void> => {
  for (const { id, isLeftByAll } of soleOwnedClinics(services, userId)) {
    // Another owner is still there, and may think better of it.
    if (!isLeftByAll) await removeClinic(services, id, signal);
  }
  forgetAccount(services, userId);
};
