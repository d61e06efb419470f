import type { Message } from './outbox.ts';

/** What the service says of a message that it took. */
export type Taken = {
  /** If it went another way than it was to. */
  channel?: 'sms' | 'whatsapp';
  /** Most services don't know that yet. */
  delivery?: 'delivered' | 'failed';
};

/** `id` is the same whenever the message is tried: whoever got it already can tell. */
export type Parcel = Message & { id: string };

/** Hands a message to its service. Rejects with `Refused`, or with any other error if the service can't be had now. */
export type Carry = (parcel: Parcel, signal: AbortSignal) => Promise<Taken>;

/** Not to be tried again: the service won't take the message later either, or may have sent it without saying so. */
export class Refused extends Error {
  override name = 'Refused';
}

/** The service may have sent it without saying so. */
export class Unanswered extends Refused {
  override name = 'Unanswered';
}
