/*
 * Serves the operator's pages and takes answers and changes of status from their forms. A request
 * passes the header middleware, then `find` looks up the conversation, `readForm` checks the
 * fields, and the conversations module stores the result. Stored changes reach a counter through
 * `listen`, and `/version` publishes it so that open pages know when to renew themselves.
 */
import { type Context, Hono } from 'hono';
import { HTTPException } from 'hono/http-exception';
import type { SecureHeadersVariables } from 'hono/secure-headers';
import { z } from 'zod';
import { userName } from '../audit/relatedNames.ts';
import type { ClientHeaders } from '../http/clientHeaders.ts';
import { livePageHeaders } from '../http/localPage.ts';
import type { Services } from '../services.ts';
import { type Conversation, conversationsOf, MAX_MESSAGE_LENGTH, readFile } from './conversations.ts';
import { OPERATOR_PATH, type Talk, talkPage, talksPage } from './operatorPage.ts';

/**
 * Fills the name field until a person has answered under a name.
 */
const TEAM_NAME = 'فريق الدعم';

/**
 * Trimming comes first, so a text of spaces is empty and needs a file beside it. The name may be
 * empty only for the assistant.
 */
const answerInput = z
  .object({
    text: z.string().trim().max(MAX_MESSAGE_LENGTH),
    author: z.enum(['agent', 'ai_assistant']),
    name: z.string().trim().max(100),
    file: z.array(z.instanceof(File)),
  })
  .refine(({ text, file }) => text || file.length > 0)
  .refine(({ author, name }) => author === 'ai_assistant' || name);
const statusInput = z.object({ status: z.enum(['open', 'snoozed', 'resolved']) });

/**
 * With `all`, a repeated field arrives as an array and a single one as a bare value, hence the
 * flattening. A body that cannot be parsed counts as an empty form, which then fails the schema
 * and ends in 422.
 */
const readForm = async <T>(c: Context, schema: z.ZodType<T>): Promise<T> => {
  const { file = [], ...form } = await c.req.parseBody({ all: true }).catch(() => ({ file: [] }));
  // An empty field for files sends one without a name.
  const files = [file].flat().filter((one) => typeof one !== 'string' && one.name);
  const { success, data } = schema.safeParse({ ...form, file: files });
  if (!success) throw new HTTPException(422, { message: 'Unprocessable Content' });
  return data;
};

/** The page on which people's questions are answered. */
export const makeOperatorRoutes = ({ store, rows, accounts }: Services) => {
  const conversations = conversationsOf(store);
  // The counter begins at zero again after a restart; the start time keeps an old version from
  // matching a new one.
  const startedAt = Date.now();
  let changes = 0;
  conversations.listen(() => {
    changes += 1;
  });

  const toTalk = (conversation: Conversation): Talk => {
    const { user_id, organization_id, client } = conversation;
    const { version, bundle } = JSON.parse(client) as ClientHeaders;
    const account = accounts.findAccount({ id: user_id });
    // `client` is stored as JSON text. Equal version and bundle are shown once, different ones as
    // "1.2.3 / 1.2.4", and neither gives null.
    return {
      ...conversation,
      name: userName(rows, user_id) ?? account?.email ?? account?.phone ?? 'دون اسم',
      clinic: (organization_id && rows.read('organizations', organization_id)?.name) || null,
      version: [...new Set([version, bundle])].filter(Boolean).join(' / ') || null,
    };
  };

  const find = (c: Context): Conversation => {
    const conversation = conversations.find(c.req.param('id') ?? '');
    if (!conversation) throw new HTTPException(404, { message: 'Not Found' });
    return conversation;
  };

  // The middleware has to precede the routes, since it provides the nonce they read. `/version`
  // has to precede `/:id`, which would otherwise take it for an id.
  return new Hono<{ Variables: SecureHeadersVariables }>()
    .use(livePageHeaders, async (c, next) => {
      c.header('cache-control', 'no-store');
      await next();
    })
    .get('/', (c) => {
      // Leaves out conversations that have no message yet.
      const talks = conversations.listAll().flatMap((conversation) => {
        const last = conversations.lastMessageOf(conversation.id);
        return last ? { ...toTalk(conversation), last } : [];
      });
      return c.html(talksPage(talks, c.get('secureHeadersNonce') ?? ''));
    })
    .get('/version', (c) => c.text(`${startedAt} ${changes}`))
    .get('/:id', (c) => {
      const conversation = find(c);
      const waiting = conversations.countWaiting();
      return c.html(
        talkPage({
          talk: toTalk(conversation),
          messages: conversations.messagesOf(conversation.id),
          waiting,
          lastName: conversations.lastNameOfPerson() ?? TEAM_NAME,
          nonce: c.get('secureHeadersNonce') ?? '',
        }),
      );
    })
    .post('/:id', async (c) => {
      // An unknown id ends in 404 before the form is read. The files are read in full before
      // `answer` is called, so a failed read stores nothing.
      const { id } = find(c);
      const { text, author, name, file } = await readForm(c, answerInput);
      const files = await Promise.all(file.map(readFile));
      conversations.answer(id, { author, author_name: author === 'agent' ? name : null, text, files });
      return c.redirect(`${OPERATOR_PATH}/${id}`, 303);
    })
    .post('/:id/status', async (c) => {
      const { id } = find(c);
      conversations.setStatus(id, (await readForm(c, statusInput)).status);
      return c.redirect(`${OPERATOR_PATH}/${id}`, 303);
    });
};
