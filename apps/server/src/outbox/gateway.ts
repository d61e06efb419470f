import { z } from 'zod';
import { fetchable } from '../http/fetchable.ts';
import { type Carry, Refused, type Taken, Unanswered } from './parcel.ts';

/** The gateway speaks of itself: its address or its key is wrong, or it has too much to do. Some say so of one number. */
const NOT_NOW = [401, 403, 404, 429, 502, 503];

/** The connection broke after the message was on its way: tried again, it could arrive each time. */
const UNCLEAR = ['ECONNRESET', 'EPIPE', 'UND_ERR_SOCKET', 'UND_ERR_HEADERS_TIMEOUT'];

const GATEWAY = 'The gateway for messages (MESSAGES_URL)';

const answerSchema = z.object({
  channel: z.enum(['sms', 'whatsapp']).optional(),
  delivery: z.enum(['delivered', 'failed']).optional(),
});

const readAnswer = async (response: Response): Promise<Taken> => {
  // Many answer with a page, or with nothing at all.
  const answer: unknown = await response.json().catch(() => undefined);
  return answerSchema.safeParse(answer).data ?? {};
};

/**
 * Sends SMS and WhatsApp by the service at this address, as docs/services.md describes it. No error names the address:
 * most have their key in it.
 */
export const makeGateway = (address: string): Carry => {
  const { href, headers: authorization } = fetchable(address);
  const headers = { 'content-type': 'application/json', ...authorization };

  return async ({ id, channel, to, text, template }, signal) => {
    const body = JSON.stringify({ id, channel, to: `+${to.replace(/^\+/, '')}`, text, template });
    const response = await fetch(href, { method: 'POST', headers, body, signal, redirect: 'error' }).catch(
      ({ cause }: { cause?: { code?: string } }) => {
        if (signal.aborted || UNCLEAR.includes(cause?.code ?? '')) throw new Unanswered(`${GATEWAY} gave no answer`);
        throw new Error(`${GATEWAY} can't be reached (${cause?.code ?? 'no connection'})`);
      },
    );
    if (response.ok) return readAnswer(response);
    await response.body?.cancel();
    const failure = `${GATEWAY} answered ${response.status}`;
    throw NOT_NOW.includes(response.status) ? new Error(failure) : new Refused(failure);
  };
};
