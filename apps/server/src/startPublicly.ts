import { reportClosedMail } from './outbox/reportClosedMail.ts';
import type { PublicSettings } from './publicSettings.ts';
import { isForInvited } from './signUps/invitedOnly.ts';
import { type RunningServer, type ServerOptions, startServer } from './startServer.ts';

/** Starts a server on which clinics rely, and says what it has and what not. */
export const startPublicly = async (options: ServerOptions, publicly: PublicSettings): Promise<RunningServer> => {
  const { origin, messagesUrl, ratesUrl } = publicly;
  const server = await startServer(options);
  const { services } = server;
  const isEmpty = services.rows.find('organizations', {}).length === 0;
  const lines = [
    `Quorvelane runs at ${origin}, for a proxy on this machine that leads there from ${server.url}`,
    `  new accounts:    ${isForInvited(services) ? 'whoever is invited' : 'anybody'}`,
    `  SMS, WhatsApp:   ${messagesUrl ? 'on' : 'off (MESSAGES_URL)'}`,
    `  exchange rates:  ${ratesUrl ? 'on' : 'off (RATES_URL)'}`,
    // Also after a disk was lost: nobody else should be the first then.
    `  data:            ${options.dataDir}${isEmpty ? ', STILL WITHOUT A CLINIC: whoever comes first founds it' : ''}`,
  ];
  console.log(lines.join('\n'));
  void reportClosedMail(publicly);
  return server;
};
