/*
 * Stands in for a message gateway over HTTP. Each posted JSON message is recorded in `messages`
 * before `answer` decides the status and body of the reply, so refused messages are listed too.
 */
import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { json } from 'node:stream/consumers';

type SentToGateway = {
  id: string;
  channel: string;
  to: string;
  text: string;
  template?: { name: string; language: string; values: Record<string, string> };
};

/** A gateway for messages that answers what `answer` says. */
export const startGateway = async () => {
  const messages: SentToGateway[] = [];
  const gateway = { answer: (_message: SentToGateway): { status: number; body?: object } => ({ status: 200 }) };
  const server = createServer(async (request, response) => {
    const message = (await json(request)) as SentToGateway;
    messages.push(message);
    const { status, body } = gateway.answer(message);
    response.writeHead(status).end(body && JSON.stringify(body));
  });
  server.listen(0, '127.0.0.1');
  await once(server, 'listening');
  // Returns the same object that the request handler reads, so a test can assign a new `answer`
  // while the server runs.
  return Object.assign(gateway, {
    url: `http://127.0.0.1:${(server.address() as AddressInfo).port}/send?key=very-secret`,
    messages,
    stop: async () => {
      server.closeAllConnections();
      server.close();
      await once(server, 'close');
    },
  });
};
