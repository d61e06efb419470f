import { reportClosedMail } from './outbox/reportClosedMail.ts';
import type { PublicSettings } from './publicSettings.ts';
import { type RunningServer, type ServerOptions, startServer } from './startServer.ts';

/** Starts a server on which clinics rely, and says what it has and what not. */
export const startPublicly = async (options: ServerOptions, publicly: PublicSettings): Promise<RunningServer> => {
  const { origin, messagesUrl, ratesUrl, signUp } = publicly;
  const server = await startServer(options);
  const lines = [
    `Quorvelane runs at ${origin}, for a proxy on this machine that leads there from ${server.url}`,
    `  new accounts:    ${signUp === 'open' ? 'anybody' : 'whoever is invited, once there is a clinic'}`,
    `  SMS, WhatsApp:   ${messagesUrl ? 'on' : 'off (MESSAGES_URL)'}`,
    `  exchange rates:  ${ratesUrl ? 'on' : 'off (RATES_URL)'}`,
    `  data:            ${options.dataDir}`,
  ];
  console.log(lines.join('\n'));
  void reportClosedMail(publicly);
  return server;
};
