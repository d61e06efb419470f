import type { Store } from '../store/store.ts';

export type Message = {
  channel: 'email' | 'sms' | 'whatsapp';
  to: string;
  /** Above the text, also of a WhatsApp message. */
  subject?: string;
  text: string;
  /** Below the text of a WhatsApp message. */
  footer?: string;
  /** A one-time code in the text, offered for copying on its own. */
  code?: string;
  /** WhatsApp takes no other words from whom its reader has not written to first. */
  template?: Template;
  /** About an appointment: a clinic may send hundreds of these at once. */
  isForPatient?: boolean;
};

/** The name of a text that WhatsApp has approved, and what is filled in. */
export type Template = { name: string; language: string; values: Record<string, string> };

export type SentMessage = Message & { id: number; sentAt: string };

export type Outbox = {
  /** To be called in the transaction of what the message tells. */
  send(message: Message): void;
  /**
   * Runs `work` in a transaction, and waits until what it sent has left: somebody is looking for it. Rejects with
   * `NotSent` if some of it can't be sent now; that never comes later.
   */
  sendNow(work: () => void): Promise<void>;
  /** Whether messages to numbers can be sent at all. */
  reachesPhones: boolean;
  /** Begins to send what waits, also from before a restart; returns what ends it. */
  keepSending?(): () => Promise<void>;
  /** Either the messages to patients, or all others: codes and mails to people who sign in. Newest first. */
  list(isForPatient?: boolean): SentMessage[];
};

/** Whoever waits for a message must hear that it won't come. */
export class NotSent extends Error {
  readonly channel: Message['channel'];
  /** The service can't be had now, whoever asks: nothing has left. */
  readonly isOutage: boolean;
  /** The service won't take one of the messages later either, mostly since there is no such address. */
  readonly isRefused: boolean;

  constructor(channel: Message['channel'], { isOutage, isRefused }: Pick<NotSent, 'isOutage' | 'isRefused'>) {
    super(`No ${channel} could be sent`);
    this.name = 'NotSent';
    this.channel = channel;
    this.isOutage = isOutage;
    this.isRefused = isRefused;
  }
}

/** So many are kept of the messages to patients, and as many of all others. */
const KEPT_MESSAGES = 200;

type MessageRow = {
  id: number;
  channel: Message['channel'];
  recipient: string;
  subject: string | null;
  text: string;
  code: string | null;
  sent_at: string;
  footer: string | null;
  is_for_patient: 0 | 1;
};

/**
 * Stands in for mail and message services: what they would deliver is read on the page /outbox. One-time codes are
 * there too, and in no log.
 */
export const makeOutbox = ({ sqlite, transaction }: Store): Outbox => {
  const insert = sqlite.prepare<Omit<MessageRow, 'id'>>(`
    insert into outbox (channel, recipient, subject, text, code, sent_at, footer, is_for_patient)
    values (@channel, @recipient, @subject, @text, @code, @sent_at, @footer, @is_for_patient)
  `);
  const forget = sqlite.prepare<{ is_for_patient: 0 | 1 }>(`
    delete from outbox where is_for_patient = @is_for_patient and id <= (
      select id from outbox where is_for_patient = @is_for_patient order by id desc limit 1 offset ${KEPT_MESSAGES}
    )
  `);
  const select = sqlite.prepare<[0 | 1], MessageRow>('select * from outbox where is_for_patient = ? order by id desc');

  return {
    reachesPhones: true,
    sendNow: async (work) => transaction(work),
    send: ({ channel, to, subject, text, code, footer, isForPatient }) => {
      const is_for_patient = isForPatient ? 1 : 0;
      transaction(() => {
        insert.run({
          channel,
          recipient: to,
          subject: subject ?? null,
          text,
          code: code ?? null,
          sent_at: new Date().toISOString(),
          footer: footer ?? null,
          is_for_patient,
        });
        forget.run({ is_for_patient });
      });
    },
    list: (isForPatient = false) =>
      select.all(isForPatient ? 1 : 0).map(({ recipient, sent_at, subject, code, footer, is_for_patient, ...row }) => ({
        ...row,
        to: recipient,
        subject: subject ?? undefined,
        code: code ?? undefined,
        footer: footer ?? undefined,
        isForPatient: is_for_patient === 1,
        sentAt: sent_at,
      })),
  };
};
