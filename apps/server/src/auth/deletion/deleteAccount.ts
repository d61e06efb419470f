import type { Services } from '../../services.ts';
import { forgetAccount } from './forgetAccount.ts';
import { removeClinic } from './removeClinic.ts';
import { soleOwnedClinics } from './soleOwnedClinics.ts';

/** Deletes an account for good, with the clinics that have no other owner. */
export const deleteAccount = async (services: Services, userId: string, signal: AbortSignal): Promise<void> => {
  // Where others are still there, they may think better of it. Asked anew each time, since deleting a clinic takes a
  // while: a colleague may own the next one by then.
  const nextClinic = () => soleOwnedClinics(services, userId).find(({ isLeftByAll }) => !isLeftByAll);
  for (let clinic = nextClinic(); clinic; clinic = nextClinic()) await removeClinic(services, clinic.id, signal);
  forgetAccount(services, userId);
};
