import { Hono } from 'hono';
import { NONCE, type SecureHeadersVariables, secureHeaders } from 'hono/secure-headers';
import type { Outbox } from './outbox.ts';
import { outboxPage } from './outboxPage.ts';

export const makeOutboxRoute = (outbox: Outbox) =>
  new Hono<{ Variables: SecureHeadersVariables }>()
    .use(
      secureHeaders({
        strictTransportSecurity: false,
        xFrameOptions: 'DENY',
        contentSecurityPolicy: {
          defaultSrc: ["'none'"],
          scriptSrc: [NONCE],
          styleSrc: [NONCE],
          frameAncestors: ["'none'"],
        },
      }),
    )
    .get('/', (c) => {
      c.header('cache-control', 'no-store');
      return c.html(outboxPage(outbox.list(), c.get('secureHeadersNonce') ?? ''));
    });
