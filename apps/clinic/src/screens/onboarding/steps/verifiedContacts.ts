import type { User } from '@supabase/auth-js';

type Account = Pick<User, 'email' | 'phone' | 'email_confirmed_at' | 'phone_confirmed_at'>;

/** Where somebody can surely be reached. */
export const verifiedContactsOf = ({ email, phone, email_confirmed_at, phone_confirmed_at }: Account) => ({
  email: (email_confirmed_at && email) || null,
  phone: (phone_confirmed_at && phone) || null,
});

/** The one of the two that an account lacks, confirmed or not. */
export const missingContactMethod = ({ email, phone }: Account): 'email' | 'phone' | null => {
  if (Boolean(email) === Boolean(phone)) return null;
  return email ? 'phone' : 'email';
};
