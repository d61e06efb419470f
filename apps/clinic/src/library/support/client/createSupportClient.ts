/*
 * Sends the signed-in user's requests to the helpdesk and turns each outcome into data or a
 * support error. Every method goes through one request function, which asks for the session, calls
 * fetch, sorts failures by status and unwraps the answer's data. The methods then only fill in
 * missing lists. Nothing is retried or kept between calls; that is left to the caller, who can
 * judge by the error.
 */
import type { SupportSession } from '../session/sessionGuard';
import { withoutEndSlashes } from '../session/withoutEndSlashes';
import { SupportRateLimitError, SupportRequestError, SupportUnavailableError } from './SupportError';

const BASE_PATH = '/api/v1/widget/chat';
const MAX_DETAIL_LENGTH = 200;

type Options = {
  /**
   * Null means that no request can be made; the call then fails before fetch is reached.
   */
  getSession: () => Promise<SupportSession | null>;
  fetch: typeof globalThis.fetch;
  /** Called when the helpdesk no longer accepts the session. */
  onSessionRejected?: (session: SupportSession) => unknown;
};

/**
 * The body also decides the method: with one the request is a POST, without one a GET.
 */
type Request = { operation: string; path: string; body?: object; signal?: AbortSignal };

const parseRetryAfterMs = (header: string | null): number | null => {
  // Number turns blank text into 0, which would read as "retry at once", so a missing or blank
  // header becomes NaN instead.
  const seconds = header?.trim() ? Number(header) : Number.NaN;
  // '30' gives 30000; dates, negative and infinite numbers give null.
  return Number.isFinite(seconds) && seconds >= 0 ? seconds * 1000 : null;
};

/** The helpdesk's answer, unchecked; the store parses it (`libredesk.ts`). */
type Data = Record<string, unknown> | null | undefined;
type Conversation = Record<string, unknown> & { messages: unknown };

/**
 * Spreading null or undefined adds nothing, so an answer without data becomes an empty
 * conversation. Messages that are present pass through unchecked, whatever their type.
 */
const withMessages = (data: unknown): Conversation => ({ ...(data as Data), messages: (data as Data)?.messages ?? [] });

/** Reads and writes this user's conversations. */
export const createSupportClient = ({ getSession, fetch, onSessionRejected }: Options) => {
  const request = async ({ operation, path, body, signal }: Request): Promise<unknown> => {
    // Asked anew for each request, so a renewed session is used from the next call on.
    const session = await getSession();
    if (!session) throw new SupportUnavailableError();
    let response: Response;
    try {
      response = await fetch(`${withoutEndSlashes(session.baseUrl)}${BASE_PATH}${path}`, {
        method: body ? 'POST' : 'GET',
        headers: {
          'Content-Type': 'application/json',
          Accept: 'application/json',
          'X-Libredesk-Inbox-ID': session.inboxId,
          Authorization: `Bearer ${session.sessionToken}`,
        },
        body: body && JSON.stringify(body),
        signal,
      });
    } catch (error) {
      // Status 0 marks a request that got no answer, which isRetryableSupportError counts as worth
      // repeating.
      throw new SupportRequestError(operation, 0, (error instanceof Error && error.message) || 'network error');
    }
    const { status } = response;
    // Comes before the general status check, which would lose the waiting time.
    if (status === 429) throw new SupportRateLimitError(parseRetryAfterMs(response.headers.get('Retry-After')));
    // A body that cannot be read counts as empty, so that a failed status is still reported as
    // such.
    const text = await response.text().catch(() => '');
    // Told before the error is thrown, and not awaited; the current request fails all the same and
    // is not sent again.
    if (status === 401) onSessionRejected?.(session);
    if (status < 200 || status > 299) {
      throw new SupportRequestError(operation, status, text.slice(0, MAX_DETAIL_LENGTH));
    }
    try {
      // The helpdesk wraps its answers in 'data'. An answer of plain null, or one without that
      // field, gives undefined, which the methods below have to bear.
      return JSON.parse(text)?.data;
    } catch {
      throw new SupportRequestError(operation, status, 'response was not JSON');
    }
  };

  // Encoding keeps an id within its segment: 'a/b c' becomes 'a%2Fb%20c'.
  const pathOf = (conversationId: string) => `/conversations/${encodeURIComponent(conversationId)}`;

  return {
    listConversations: async (signal?: AbortSignal): Promise<unknown[]> => {
      const data = await request({ operation: 'listing conversations', path: '/conversations', signal });
      // Anything but a list counts as no conversations; failed requests have already thrown.
      return Array.isArray(data) ? data : [];
    },
    getConversation: async (conversationId: string, signal?: AbortSignal): Promise<Conversation> =>
      withMessages(await request({ operation: 'fetching a conversation', path: pathOf(conversationId), signal })),
    startConversation: async (text: string, signal?: AbortSignal): Promise<Conversation> => {
      const body = { message: text.trim() };
      return withMessages(
        await request({ operation: 'starting a conversation', path: '/conversations/init', body, signal }),
      );
    },
    /** Resolves to the message as the helpdesk has stored it. */
    sendMessage: (conversationId: string, text: string, signal?: AbortSignal): Promise<unknown> => {
      const body = { message: text.trim() };
      return request({ operation: 'sending a message', path: `${pathOf(conversationId)}/message`, body, signal });
    },
    markAsRead: async (conversationId: string): Promise<void> => {
      const path = `${pathOf(conversationId)}/update-last-seen`;
      // The empty object is there to make this a POST, as any object is truthy.
      await request({ operation: 'marking a conversation read', path, body: {} });
    },
  };
};

export type SupportClient = ReturnType<typeof createSupportClient>;
