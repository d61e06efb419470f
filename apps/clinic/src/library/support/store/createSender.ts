import type { Observable } from '@legendapp/state';
import { isRetryableSupportError } from '../client/SupportError';
import type { SupportMessage } from '../rows/supportRows';
import type { UnsentMessage } from './localMessages';

type Options = {
  /** Messages that the helpdesk doesn't have yet, the oldest first. The device stores them. */
  unsent$: Observable<UnsentMessage[]>;
  /** Sends a message, which may begin its conversation. Resolves to a function that shows the helpdesk's own copy. */
  deliver: (message: UnsentMessage) => Promise<() => void>;
  /** Before a retry: reads the conversation that may already hold the message, and passes it to `noteArrivals`. */
  lookForIt: (message: UnsentMessage) => Promise<unknown>;
};

/** Whether the message began its conversation. */
export type Sent = { isNewTicket: boolean };

type Turn = { id: string; isRepeated: boolean; succeed: (sent: Sent) => void; fail: (error: unknown) => void };

/** The device knows the server's time only roughly, so an arrived message may seem to be older than its draft. */
const CLOCK_TOLERANCE_MS = 5000;

const wordsOf = ({ content }: SupportMessage) => content.replace(/\s+/g, ' ').trim();

export const hasHappenedSince = (unsent: UnsentMessage, { created_at }: { created_at: string }) =>
  Date.parse(created_at) >= Date.parse(unsent.created_at) - CLOCK_TOLERANCE_MS;

/** Whether a message of the helpdesk is the unsent one, which arrived though its confirmation was lost. */
export const hasArrivedAs = (unsent: UnsentMessage, arrived: SupportMessage) =>
  arrived.author_type === 'customer' &&
  arrived.ticket_id === unsent.ticket_id &&
  wordsOf(arrived) === wordsOf(unsent) &&
  hasHappenedSince(unsent, arrived);

/**
 * Sends one message after the other: they arrive in the order in which they were written, and what is written while a
 * conversation is being started goes into it. What fails stays until it is sent again or deleted.
 */
export const createSender = ({ unsent$, deliver, lookForIt }: Options) => {
  const waiting: Turn[] = [];
  let isBusy = false;
  let isClosed = false;

  const change = (next: (all: UnsentMessage[]) => UnsentMessage[]) => {
    if (!isClosed) unsent$.set(next(unsent$.peek()));
  };
  const find = (id: string) => unsent$.peek().find((message) => message.id === id);
  const remove = (id: string) => change((all) => all.filter((message) => message.id !== id));
  const mark = (id: string, local_state: UnsentMessage['local_state']) =>
    change((all) => all.map((message) => (message.id === id ? { ...message, local_state } : message)));

  const take = async ({ id, isRepeated }: Turn): Promise<Sent> => {
    const message = find(id);
    if (message && isRepeated) await lookForIt(message);
    // `lookForIt` may have found it at the helpdesk, or its conversation may have begun meanwhile.
    const unsent = find(id);
    if (unsent) {
      const show = await deliver(unsent);
      remove(id);
      show();
    }
    return { isNewTicket: (unsent ?? message)?.ticket_id === '' };
  };

  const work = async () => {
    if (isBusy) return;
    isBusy = true;
    for (let turn = waiting.shift(); turn; turn = waiting.shift()) {
      try {
        turn.succeed(await take(turn));
      } catch (error) {
        // Without an answer to this message, those that wait behind it would get none either.
        const lost = isRetryableSupportError(error) ? [turn, ...waiting.splice(0)] : [turn];
        for (const { id, fail } of lost) {
          mark(id, 'failed');
          fail(error);
        }
      }
    }
    isBusy = false;
  };

  const inTurn = (id: string, isRepeated: boolean) =>
    new Promise<Sent>((succeed, fail) => {
      waiting.push({ id, isRepeated, succeed, fail });
      void work();
    });

  // Messages that were being sent when the application was closed may not have arrived.
  if (unsent$.peek().length > 0) change((all) => all.map((message) => ({ ...message, local_state: 'failed' })));

  return {
    send: (draft: UnsentMessage): Promise<Sent> => {
      change((all) => [...all, draft]);
      return inTurn(draft.id, false);
    },
    retry: async (id: string): Promise<Sent | undefined> => {
      if (find(id)?.local_state !== 'failed') return undefined;
      mark(id, 'sending');
      return inTurn(id, true);
    },
    discard: remove,
    /** Removes unsent messages that turn out to be among these new ones of the helpdesk. */
    noteArrivals: (messages: readonly SupportMessage[]): void => {
      for (const arrived of messages) {
        const unsent = unsent$.peek().find((message) => hasArrivedAs(message, arrived));
        if (unsent) remove(unsent.id);
      }
    },
    /** Assigns all messages without a conversation to the one that has just begun. */
    noteStart: (ticketId: string): void =>
      change((all) => all.map((message) => (message.ticket_id ? message : { ...message, ticket_id: ticketId }))),
    /** Stops all changes of `unsent$`: after a sign-out, a late answer must not store messages again. */
    close: () => {
      isClosed = true;
    },
  };
};
