import type { PublicSettings } from '../publicSettings.ts';
import { makeGateway } from './gateway.ts';
import { makeMailer } from './mailer.ts';
import type { Carry } from './parcel.ts';

/** The services by which messages really leave. Without a gateway, numbers can't be reached. */
export type Carriers = { mail: Carry; gateway?: Carry };

export const makeCarriers = ({ smtpUrl, mailFrom, messagesUrl }: PublicSettings): Carriers => ({
  mail: makeMailer(smtpUrl, mailFrom).send,
  gateway: messagesUrl ? makeGateway(messagesUrl) : undefined,
});
