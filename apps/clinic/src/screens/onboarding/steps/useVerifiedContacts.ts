/*
 * Reads the signed-in account's contacts on mounting and whenever `refresh` is called, for
 * instance after one was confirmed.
 */
import { useCallback, useEffect, useState } from 'react';
import { createLogger } from '#/library/logging/createLogger';
import { supabase$ } from '#/library/session/supabase';
import { missingContactMethod, verifiedContactsOf } from './verifiedContacts';

const logger = createLogger('VerifiedContacts');

type Contacts = ReturnType<typeof verifiedContactsOf> & {
  missing: ReturnType<typeof missingContactMethod>;
  isLoading: boolean;
};

/**
 * Stands for a failed read as well, so nobody waits forever.
 */
const NONE: Contacts = { email: null, phone: null, missing: null, isLoading: false };

const read = async (): Promise<Contacts> => {
  try {
    // Asks the server rather than the stored session, which may be out of date.
    const { data, error } = await supabase$.peek().auth.getUser();
    if (error) throw error;
    return { ...verifiedContactsOf(data.user), missing: missingContactMethod(data.user), isLoading: false };
  } catch (error) {
    logger.error("Failed to read the caller's contacts", error);
    return NONE;
  }
};

/** The account's confirmed e-mail address and phone number, as the sign-in service knows them now. */
export const useVerifiedContacts = () => {
  const [contacts, setContacts] = useState<Contacts>({ ...NONE, isLoading: true });
  // Leaves `isLoading` false during a later read, so the old contacts stay visible until the new
  // ones replace them.
  const refresh = useCallback(async () => setContacts(await read()), []);
  useEffect(() => void refresh(), [refresh]);
  return { ...contacts, refresh };
};
