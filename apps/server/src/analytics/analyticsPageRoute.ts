import { remoteFlagKeys } from '@quorvelane/domain/remoteFlags';
import { Hono } from 'hono';
import { HTTPException } from 'hono/http-exception';
import type { SecureHeadersVariables } from 'hono/secure-headers';
import { z } from 'zod';
import { localPageHeaders } from '../http/localPage.ts';
import type { Store } from '../store/store.ts';
import { analyticsPage } from './analyticsPage.ts';
import { featureSwitchesOf } from './featureSwitches.ts';
import { usageEventsOf } from './usageEvents.ts';

const SHOWN_EVENTS = 100;

const keysInput = z.array(z.enum(remoteFlagKeys));

export const makeAnalyticsPageRoute = (store: Store) =>
  new Hono<{ Variables: SecureHeadersVariables }>()
    .use(localPageHeaders)
    .get('/', (c) => {
      c.header('cache-control', 'no-store');
      return c.html(
        analyticsPage({
          features: featureSwitchesOf(store).read(),
          events: usageEventsOf(store).last(SHOWN_EVENTS).reverse(),
          nonce: c.get('secureHeadersNonce') ?? '',
        }),
      );
    })
    .post('/', async (c) => {
      const { on = [] } = await c.req.parseBody({ all: true });
      const keysOn = keysInput.safeParse([on].flat());
      if (!keysOn.success) throw new HTTPException(400, { message: 'Bad Request' });
      featureSwitchesOf(store).save(keysOn.data);
      return c.redirect('/analytics', 303);
    });
