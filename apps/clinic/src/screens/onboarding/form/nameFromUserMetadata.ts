const textOf = (value: unknown) => (typeof value === 'string' ? value.trim() : '');

/** The name that somebody gave when they signed up, or that Google or Apple told of them. */
export const nameFromUserMetadata = (metadata: Readonly<Record<string, unknown>> | null | undefined) => {
  const firstName = textOf(metadata?.given_name);
  const lastName = textOf(metadata?.family_name);
  if (firstName || lastName) return { firstName, lastName };
  const [first = '', ...others] = (textOf(metadata?.full_name) || textOf(metadata?.name)).split(/\s+/);
  return { firstName: first, lastName: others.join(' ') };
};
