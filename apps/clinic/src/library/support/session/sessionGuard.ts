/** The credentials with which a device talks to the helpdesk as its user. */
export type SupportSession = {
  userId: string;
  /** The helpdesk's root address; it may end in slashes. */
  baseUrl: string;
  /** The helpdesk's inbox for this user's conversations. */
  inboxId: string;
  /** A secret for the helpdesk alone: it is never logged or shown. */
  sessionToken: string;
};

const isText = (value: unknown): value is string => typeof value === 'string' && value.length > 0;

/** Checks a session that the device has stored, or that the server answers. */
export const isUsableCachedSession = (value: unknown, userId: string): value is SupportSession => {
  if (typeof value !== 'object' || value === null) return false;
  const session = value as Partial<Record<keyof SupportSession, unknown>>;
  const { baseUrl } = session;
  return (
    isText(baseUrl) &&
    /^https?:\/\//.test(baseUrl) &&
    isText(session.inboxId) &&
    isText(session.sessionToken) &&
    session.userId === userId &&
    userId !== ''
  );
};
