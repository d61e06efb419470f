/** The first word is the first name. */
export const splitFullName = (fullName: string | null | undefined) => {
  const [firstName = '', ...others] = (fullName ?? '').split(/\s+/).filter(Boolean);
  return { firstName, lastName: others.join(' ') };
};
