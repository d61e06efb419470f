/*
 * Serves the support chat to signed-in devices over HTTP. A middleware first turns the bearer
 * token into a user, which the handlers then read from the context. A conversation named in the
 * address has to pass `findOwn`, and a question has to pass `readQuestion`, before `conversations`
 * changes anything. Conversations and messages are answered in their wire form.
 */
import { MINUTE_MS } from '@quorvelane/domain/durations';
import { Hono } from 'hono';
import { HTTPException } from 'hono/http-exception';
import { z } from 'zod';
import { bearerToken } from '../http/bearerToken.ts';
import { readJson } from '../http/readJson.ts';
import { makePace } from '../limits/makePace.ts';
import type { Services } from '../services.ts';
import { type Asker, type Conversation, conversationsOf, MAX_MESSAGE_LENGTH } from './conversations.ts';
import { conversationToWire, messageToWire } from './toWire.ts';
import type { WidgetUser } from './widgetTokens.ts';
import { widgetUserOf } from './widgetUserOf.ts';

export const WIDGET_PATH = '/api/v1/widget/chat';

const MESSAGES_A_MINUTE = 30;

const questionInput = z.object({ message: z.string() });

/** What people's devices ask of the helpdesk: each user's own conversations. */
export const makeWidgetRoutes = (services: Services) => {
  const conversations = conversationsOf(services.store);
  const limit = makePace('questions to the support', MESSAGES_A_MINUTE, MINUTE_MS / MESSAGES_A_MINUTE);

  const toWire = (conversation: Conversation) =>
    conversationToWire(conversation, conversations.lastMessageOf(conversation.id));

  const app = new Hono<{ Variables: { user: WidgetUser } }>();

  app.use(async (c, next) => {
    const user = widgetUserOf(services, bearerToken(c.req.raw.headers));
    if (!user) throw new HTTPException(401, { message: 'Unauthorized' });
    c.set('user', user);
    c.header('cache-control', 'no-store');
    await next();
  });

  const findOwn = (user: WidgetUser, id: string): Conversation => {
    const conversation = conversations.find(id);
    // An unknown id gives undefined here, which equals no user id. So it gets the same 404 as
    // somebody else's conversation, and the answer doesn't tell which of the two it was.
    if (conversation?.user_id !== user.userId) throw new HTTPException(404, { message: 'Not Found' });
    return conversation;
  };

  /** The asker, with the version that their device runs now: it may have been updated since it got its token. */
  const toAsker = ({ userId, sessionId, organizationId }: WidgetUser): Asker => {
    const device = services.accounts.listDevices(userId).find(({ id }) => id === sessionId);
    // A session that isn't among the listed devices gives an empty client, and the question still
    // goes through.
    return { userId, organizationId, client: device?.client ?? {} };
  };

  const readQuestion = async (c: Parameters<typeof readJson>[0], { userId }: WidgetUser): Promise<string> => {
    // Trimmed before it is measured: a message of spaces alone becomes empty and gets 422, and
    // spaces around a text don't count towards its length.
    const text = (await readJson(c, questionInput)).message.trim();
    if (!text || text.length > MAX_MESSAGE_LENGTH) throw new HTTPException(422, { message: 'Unprocessable Content' });
    // Taken after the text has passed, so a message refused with 422 uses up none of the pace. The
    // key is the user, so all devices of one person share it.
    const seconds = limit.take(userId);
    if (seconds) {
      // The exception gets a whole response, because a message alone couldn't carry the
      // retry-after header.
      const res = new Response('Too Many Requests', { status: 429, headers: { 'retry-after': String(seconds) } });
      throw new HTTPException(429, { res });
    }
    return text;
  };

  return app
    .get('/conversations', (c) => c.json({ data: conversations.listOf(c.get('user').userId).map(toWire) }))
    .post('/conversations/init', async (c) => {
      const user = c.get('user');
      // No conversation is named here; the returned message tells which one it went to.
      const message = conversations.ask(toAsker(user), await readQuestion(c, user));
      const conversation = toWire(findOwn(user, message.conversation_id));
      return c.json({ data: { conversation, messages: [messageToWire(message)] } });
    })
    .get('/conversations/:id', (c) => {
      const conversation = findOwn(c.get('user'), c.req.param('id'));
      const messages = conversations.messagesOf(conversation.id).map(messageToWire);
      return c.json({ data: { conversation: toWire(conversation), messages } });
    })
    .post('/conversations/:id/message', async (c) => {
      const user = c.get('user');
      // Comes before the body is read: a foreign id gets its 404 without using up the pace.
      const { id } = findOwn(user, c.req.param('id'));
      return c.json({
        data: messageToWire(conversations.ask(toAsker(user), await readQuestion(c, user), { conversationId: id })),
      });
    })
    .post('/conversations/:id/update-last-seen', (c) => {
      conversations.markSeen(findOwn(c.get('user'), c.req.param('id')).id);
      return c.json({ data: null });
    });
};
