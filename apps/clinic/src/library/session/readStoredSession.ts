import type { AuthSession } from './state';

const isRecord = (value: unknown): value is Record<string, unknown> => typeof value === 'object' && value !== null;

const isSession = (value: unknown): value is AuthSession =>
  isRecord(value) &&
  typeof value.access_token === 'string' &&
  typeof value.refresh_token === 'string' &&
  typeof value.expires_at === 'number' &&
  isRecord(value.user) &&
  typeof value.user.id === 'string';

type Storage = { getItem(key: string): Promise<string | null> };

/** The key under which the client stores its session. The field is protected, so the client's type lacks it. */
const storageKeyOf = (client: object): string | null => {
  const { storageKey } = client as { storageKey?: unknown };
  return typeof storageKey === 'string' ? storageKey : null;
};

/** The session that the client left on the device; null when there is none, or none that can be used. */
export const readStoredSession = async (client: object, storage: Storage): Promise<AuthSession | null> => {
  const key = storageKeyOf(client);
  if (!key) return null;
  try {
    const session: unknown = JSON.parse((await storage.getItem(key)) ?? 'null');
    return isSession(session) ? session : null;
  } catch {
    return null;
  }
};
