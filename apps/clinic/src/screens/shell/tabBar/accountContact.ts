import { isolateLtr } from '@quorvelane/domain/arabic';

type Account = { email?: string; phone?: string };

/** The e-mail address of an account, or its phone number. The service says "" for the one that it lacks. */
export const accountContact = ({ email, phone }: Account): string => email || (phone ? isolateLtr(`+${phone}`) : '');
