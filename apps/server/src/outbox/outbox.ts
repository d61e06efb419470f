import type { Store } from '../store/store.ts';

export type Message = {
  channel: 'email' | 'sms' | 'whatsapp';
  to: string;
  subject?: string;
  text: string;
  /** A one-time code in the text, offered for copying on its own. */
  code?: string;
};

export type SentMessage = Message & { id: number; sentAt: string };

export type Outbox = {
  send(message: Message): void;
  /** Newest first. */
  list(): SentMessage[];
};

const KEPT_MESSAGES = 200;

type MessageRow = {
  id: number;
  channel: Message['channel'];
  recipient: string;
  subject: string | null;
  text: string;
  code: string | null;
  sent_at: string;
};

/**
 * Stands in for mail and message services: what they would deliver is read on the page /outbox. One-time codes are there
 * too, and in no log.
 */
export const makeOutbox = ({ sqlite, transaction }: Store): Outbox => {
  sqlite.exec(`
    create table if not exists outbox (
      id integer primary key autoincrement,
      channel text not null,
      recipient text not null,
      subject text,
      text text not null,
      code text,
      sent_at text not null
    ) strict
  `);
  const insert = sqlite.prepare(
    'insert into outbox (channel, recipient, subject, text, code, sent_at) values (?, ?, ?, ?, ?, ?)',
  );
  const forget = sqlite.prepare('delete from outbox where id <= ?');
  const select = sqlite.prepare<[], MessageRow>('select * from outbox order by id desc');

  return {
    send: ({ channel, to, subject, text, code }) => {
      transaction(() => {
        const { lastInsertRowid } = insert.run(
          channel,
          to,
          subject ?? null,
          text,
          code ?? null,
          new Date().toISOString(),
        );
        forget.run(Number(lastInsertRowid) - KEPT_MESSAGES);
      });
    },
    list: () =>
      select.all().map(({ recipient, sent_at, subject, code, ...row }) => ({
        ...row,
        to: recipient,
        subject: subject ?? undefined,
        code: code ?? undefined,
        sentAt: sent_at,
      })),
  };
};
