import type { User } from '@supabase/auth-js';

type Account = Pick<User, 'email' | 'phone' | 'email_confirmed_at' | 'phone_confirmed_at'>;

/** The account's confirmed e-mail address and phone number. */
export const verifiedContactsOf = ({ email, phone, email_confirmed_at, phone_confirmed_at }: Account) => ({
  email: (email_confirmed_at && email) || null,
  phone: (phone_confirmed_at && phone) || null,
});

/** Which of both an account lacks, confirmed or not; null if it has both or neither. */
export const missingContactMethod = ({ email, phone }: Account): 'email' | 'phone' | null => {
  if (Boolean(email) === Boolean(phone)) return null;
  return email ? 'phone' : 'email';
};
