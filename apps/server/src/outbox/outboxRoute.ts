import { Hono } from 'hono';
import type { SecureHeadersVariables } from 'hono/secure-headers';
import { localPageHeaders } from '../http/localPage.ts';
import type { Outbox } from './outbox.ts';
import { outboxPage } from './outboxPage.ts';

export const makeOutboxRoute = (outbox: Outbox) =>
  new Hono<{ Variables: SecureHeadersVariables }>().use(localPageHeaders).get('/', (c) => {
    c.header('cache-control', 'no-store');
    return c.html(
      outboxPage({ toAccounts: outbox.list(), toPatients: outbox.list(true) }, c.get('secureHeadersNonce') ?? ''),
    );
  });
