/*
 * Stores the conversations between users and those who answer them, with messages and attached
 * files, and tells listeners of changes. `ask` and `answer` both store a message through `add` and
 * then update the conversation's row, within one transaction; events go out after it. `number`
 * gives the order of messages, and `seen_number` marks how far the user has read. `waiting_since`
 * is set by a question, and cleared by an answer or by resolving.
 */
import { randomBytes, randomUUID } from 'node:crypto';
import type { ClientHeaders } from '../http/clientHeaders.ts';
import { toContentType } from '../objects/fileHeaders.ts';
import { makeRendition } from '../objects/renditions.ts';
import { perStore } from '../store/perStore.ts';

/** For questions and answers. */
export const MAX_MESSAGE_LENGTH = 10_000;

type ConversationStatus = 'open' | 'snoozed' | 'resolved';

export type Conversation = {
  id: string;
  user_id: string;
  status: ConversationStatus;
  created_at: string;
  /** When the oldest question without an answer was asked. */
  waiting_since: string | null;
  /** The clinic from which the user last wrote, and the copy of the application (`ClientHeaders`) that they used. */
  organization_id: string | null;
  client: string;
  /** Answers that its user has not seen. */
  unread: number;
};

export type AttachedFile = { key: string; name: string; content_type: string; size: number; has_thumbnail: 0 | 1 };

export type Message = {
  id: string;
  conversation_id: string;
  author: 'contact' | 'agent' | 'ai_assistant';
  /** The name of the person who answered. */
  author_name: string | null;
  text: string;
  created_at: string;
  files: AttachedFile[];
};

export type NewFile = { name: string; contentType: string; content: Buffer; thumbnail?: Buffer };

/** Who writes, from which clinic, and with which copy of the application. */
export type Asker = { userId: string; organizationId: string | null; client: ClientHeaders };

/** `at` is for messages that were written before they came here. */
export type Answer = Pick<Message, 'author_name' | 'text'> & {
  author: 'agent' | 'ai_assistant';
  files?: readonly NewFile[];
  at?: Date;
};

export type HelpdeskEvent = { userId: string } & (
  | { type: 'new_message'; message: Message }
  | { type: 'conversation_update'; conversation: Conversation }
);

const THUMBNAIL = { width: 512, quality: 80 };

/** Reads an attached file, and makes a thumbnail if it is a picture. */
export const readFile = async (file: File): Promise<NewFile> => {
  const content = Buffer.from(await file.arrayBuffer());
  const thumbnail = await makeRendition(content, THUMBNAIL);
  return { name: file.name, contentType: toContentType(file.type), content, thumbnail };
};

type MessageRow = Omit<Message, 'files'> & { number: number };

/** What people ask and are answered. `listen` tells of each change once it is stored. */
export const conversationsOf = perStore(({ sqlite, transaction }) => {
  // `unread` is counted on each read, not stored: messages after `seen_number` that the user did
  // not write. With `seen_number` 4 and messages 5 (agent), 6 (contact) and 7 (ai_assistant), it
  // is 2.
  const conversation = `
    select id, user_id, status, created_at, waiting_since, organization_id, client, (
      select count(*) from helpdesk_messages
      where conversation_id = helpdesk_conversations.id and number > seen_number and author <> 'contact'
    ) as unread
    from helpdesk_conversations
  `;
  const selectOne = sqlite.prepare<[string], Conversation>(`${conversation} where id = ?`);
  const selectOfUser = sqlite.prepare<[string], Conversation>(`${conversation} where user_id = ?`);
  // Snoozed conversations do not count, even with a question unanswered.
  const countWaiting = sqlite
    .prepare<[], number>(
      "select count(*) from helpdesk_conversations where status = 'open' and waiting_since is not null",
    )
    .pluck();
  const selectName = sqlite
    .prepare<[], string>(
      "select author_name from helpdesk_messages where author = 'agent' order by number desc limit 1",
    )
    .pluck();
  const selectAll = sqlite.prepare<[], Conversation>(conversation);
  const insert = sqlite.prepare(
    "insert into helpdesk_conversations (id, user_id, status, created_at, client) values (?, ?, 'open', ?, '{}')",
  );
  // `coalesce` keeps the time of the first unanswered question when more follow: questions at 9:00
  // and 9:05 leave 9:00, until an answer clears it. The status becomes open whatever it was.
  const noteQuestion = sqlite.prepare(`
    update helpdesk_conversations
    set status = 'open', waiting_since = coalesce(waiting_since, ?), organization_id = ?, client = ? where id = ?
  `);
  // An answer wakes a snoozed conversation, but leaves a resolved one resolved.
  const noteAnswer = sqlite.prepare(`
    update helpdesk_conversations
    set waiting_since = null, status = case status when 'snoozed' then 'open' else status end where id = ?
  `);
  // Resolving ends the wait without an answer. Snoozing keeps `waiting_since`, so the wait still
  // counts from the same time once the conversation is open again.
  const writeStatus = sqlite.prepare<{ id: string; status: ConversationStatus }>(`
    update helpdesk_conversations
    set status = @status, waiting_since = case @status when 'resolved' then null else waiting_since end where id = @id
  `);
  // Changes the row only if a message is newer than `seen_number`, which `markSeen` learns from
  // `changes`. Without messages `max` is null, the comparison is not true, and nothing changes.
  const see = sqlite.prepare<{ id: string }>(`
    update helpdesk_conversations set seen_number = last.number
    from (select max(number) as number from helpdesk_messages where conversation_id = @id) as last
    where id = @id and seen_number < last.number
  `);
  const removeOfUser = sqlite.prepare('delete from helpdesk_conversations where user_id = ?');

  const selectMessages = sqlite.prepare<[string], MessageRow>(
    'select * from helpdesk_messages where conversation_id = ? order by number',
  );
  const selectLast = sqlite.prepare<[string], MessageRow>(
    'select * from helpdesk_messages where conversation_id = ? order by number desc limit 1',
  );
  const insertMessage = sqlite.prepare<Omit<Message, 'files'>>(`
    insert into helpdesk_messages (id, conversation_id, author, author_name, text, created_at)
    values (@id, @conversation_id, @author, @author_name, @text, @created_at)
  `);
  // Takes the length of `content`, not the bytes, so listing messages does not load the files.
  // Ordering by `rowid` is meant to give them in the order in which `add` inserted them.
  const selectFiles = sqlite.prepare<[string], AttachedFile & { message_id: string }>(`
    select message_id, key, name, content_type, length(content) as size, thumbnail is not null as has_thumbnail
    from helpdesk_files
    where message_id in (select id from helpdesk_messages where conversation_id = ?) order by rowid
  `);
  // The values go by position, so `add` must pass them in the order of the table's columns.
  const insertFile = sqlite.prepare('insert into helpdesk_files values (?, ?, ?, ?, ?, ?)');
  const selectContent = sqlite.prepare<
    [string],
    { name: string; content_type: string; content: Buffer; thumbnail: Buffer | null }
  >('select name, content_type, content, thumbnail from helpdesk_files where key = ?');

  const listeners = new Set<(event: HelpdeskEvent) => void>();
  // Listeners run within the call, one after another, before the method that made the change
  // returns.
  const emit = (event: HelpdeskEvent) => {
    for (const listener of listeners) listener(event);
  };
  // Reads the row anew, so that the event holds the state after the change, with `unread` counted;
  // a conversation that is gone gives no event.
  const emitUpdate = (id: string) => {
    const changed = selectOne.get(id);
    if (changed) emit({ type: 'conversation_update', userId: changed.user_id, conversation: changed });
  };

  // One query fetches the files of the whole conversation, which are then dealt out to the
  // messages given; a message without files gets an empty list.
  const withFiles = (conversationId: string, messages: readonly MessageRow[]): Message[] => {
    const files = selectFiles.all(conversationId);
    return messages.map((message) => ({ ...message, files: files.filter((file) => file.message_id === message.id) }));
  };

  /** No two messages of a conversation have the same time: devices tell by it which is the newer one. */
  const add = (
    conversationId: string,
    { at, files = [], ...message }: Omit<Answer, 'author'> & Pick<Message, 'author'>,
  ): Message => {
    const last = selectLast.get(conversationId);
    // A message that is not newer than the last one is put one millisecond after it. With the last
    // at 10:00:00.000, a new one at 10:00:00.000 or at 09:59 gets 10:00:00.001. The first message
    // of a conversation keeps its own time.
    const time = Math.max((at ?? new Date()).getTime(), last ? Date.parse(last.created_at) + 1 : 0);
    const created_at = new Date(time).toISOString();
    const stored = { ...message, id: randomUUID(), conversation_id: conversationId, created_at };
    // `add` opens no transaction itself: its callers do, so that a message is not stored without
    // its files.
    insertMessage.run(stored);
    for (const { name, contentType, content, thumbnail } of files) {
      // The key is the file's address, which is enough to open it.
      const key = randomBytes(32).toString('base64url');
      insertFile.run(key, stored.id, name, contentType, content, thumbnail ?? null);
    }
    // Read back as the message with the highest `number`, which is the one just inserted.
    return withFiles(conversationId, [selectLast.get(conversationId) as MessageRow])[0] as Message;
  };

  const find = (id: string): Conversation | undefined => selectOne.get(id);

  return {
    find,
    listOf: (userId: string): Conversation[] => selectOfUser.all(userId),
    listAll: (): Conversation[] => selectAll.all(),
    messagesOf: (id: string): Message[] => withFiles(id, selectMessages.all(id)),
    lastMessageOf: (id: string): Message | undefined => {
      const last = selectLast.get(id);
      return last && withFiles(id, [last])[0];
    },
    countWaiting: (): number => countWaiting.get() ?? 0,
    /** The name under which a person last answered anybody. */
    lastNameOfPerson: () => selectName.get(),
    findFile: (key: string) => selectContent.get(key),

    /** Adds a question. Without a conversation, it begins one. A closed conversation is opened again. */
    ask: (user: Asker, text: string, { conversationId, at }: { conversationId?: string; at?: Date } = {}): Message => {
      const id = conversationId ?? randomUUID();
      const { message, hasChanged } = transaction(() => {
        // Read before `noteQuestion` sets the status to open, so that `hasChanged` can tell
        // whether a snoozed or resolved conversation was reopened. A new conversation, or one
        // already open, sends `new_message` alone.
        const before = find(id);
        if (!before) insert.run(id, user.userId, (at ?? new Date()).toISOString());
        const message = add(id, { author: 'contact', author_name: null, text, at });
        noteQuestion.run(message.created_at, user.organizationId, JSON.stringify(user.client), id);
        return { message, hasChanged: before && before.status !== 'open' };
      });
      // Sent after the transaction, so a failure within it tells listeners nothing.
      emit({ type: 'new_message', userId: user.userId, message });
      if (hasChanged) emitUpdate(id);
      return message;
    },

    answer: (id: string, answer: Answer): void => {
      const { message, before } = transaction(() => {
        // Taken before `noteAnswer`, which turns snoozed into open: afterwards the change of
        // status could not be told.
        const before = find(id);
        const message = add(id, answer);
        noteAnswer.run(id);
        return { message, before };
      });
      if (before) emit({ type: 'new_message', userId: before.user_id, message });
      if (before?.status === 'snoozed') emitUpdate(id);
    },

    setStatus: (id: string, status: ConversationStatus): void => {
      transaction(() => writeStatus.run({ id, status }));
      emitUpdate(id);
    },

    // Seeing again what was already seen sends no event.
    markSeen: (id: string): void => {
      const { changes } = transaction(() => see.run({ id }));
      if (changes > 0) emitUpdate(id);
    },

    forgetUser: (userId: string): void => void transaction(() => removeOfUser.run(userId)),

    // Answers a function that stops the listening. The same listener added twice is kept once.
    listen: (listener: (event: HelpdeskEvent) => void): (() => void) => {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
  };
});
