/** What a device needs to talk to the helpdesk as its user. */
export type SupportSession = {
  userId: string;
  /** Root of the helpdesk; may end in slashes. */
  baseUrl: string;
  /** Where this user's conversations go. */
  inboxId: string;
  /** For the helpdesk alone: never logged, never shown. */
  sessionToken: string;
};

const isText = (value: unknown): value is string => typeof value === 'string' && value.length > 0;

/** For what the device has kept, and for what the server answers. */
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
