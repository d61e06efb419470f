/** Providers that ignore dots. Elsewhere a dot makes another address. */
const IGNORE_DOTS = ['gmail.com', 'googlemail.com'];

/**
 * Where the mail to an address arrives: many addresses lead to one mailbox.
 *
 *     mailboxOf('dr.sami+2@gmail.com') // 'drsami@gmail.com'
 */
export const mailboxOf = (email: string | null): string | null => {
  const at = email?.lastIndexOf('@') ?? -1;
  if (!email || at < 1) return null;
  const domain = email.slice(at + 1);
  const [name = ''] = email.slice(0, at).split('+');
  if (!IGNORE_DOTS.includes(domain)) return `${name}@${domain}`;
  return `${name.replaceAll('.', '')}@gmail.com`;
};
