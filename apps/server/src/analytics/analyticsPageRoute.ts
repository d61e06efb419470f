/*
 * Serves the page on which features are switched and the latest usage events are read. A GET reads
 * both from the store and renders them; a POST checks the ticked keys, saves them as the complete
 * set and sends the browser back to the GET. Nothing is kept here between requests, as both
 * handlers go through the store.
 */
import { remoteFlagKeys } from '@quorvelane/domain/remoteFlags';
import { Hono } from 'hono';
import { html } from 'hono/html';
import { HTTPException } from 'hono/http-exception';
import type { SecureHeadersVariables } from 'hono/secure-headers';
import { z } from 'zod';
import { localPage, localPageHeaders } from '../http/localPage.ts';
import type { Store } from '../store/store.ts';
import { type Feature, featureSwitchesOf } from './featureSwitches.ts';
import { type UsageEvent, usageEventsOf } from './usageEvents.ts';

const SHOWN_EVENTS = 100;

/**
 * One unknown key refuses the whole form, before anything is saved.
 */
const keysInput = z.array(z.enum(remoteFlagKeys));

/**
 * No time zone is given, so times are those of the server's own zone.
 */
const time = new Intl.DateTimeFormat('ar-SY', { dateStyle: 'medium', timeStyle: 'medium' });

const featureSwitch = ({ key, isOn }: Feature) => html`
  <label><input type="checkbox" name="on" value="${key}" ${isOn ? 'checked' : ''} /> <bdi dir="ltr">${key}</bdi></label>
`;

const eventItem = ({ event, timestamp, distinct_id, properties }: UsageEvent) => html`
  <li>
    <header>
      <bdi dir="ltr">${event}</bdi>
      <time datetime="${timestamp}">${time.format(new Date(timestamp))}</time>
    </header>
    <p dir="ltr">${JSON.stringify({ distinct_id, ...properties }, null, 1)}</p>
  </li>
`;

type Content = { features: Feature[]; events: UsageEvent[]; nonce: string };

const analyticsPage = ({ features, events, nonce }: Content) =>
  localPage({
    title: 'الميزات وبيانات الاستخدام',
    nonce,
    content: html`
      <p>يأخذ التطبيق بالتغيير عند عودتك إليه.</p>
      <form method="post">
        ${features.map(featureSwitch)}
        <button>حفظ</button>
      </form>
      <h2>آخر ما أرسله التطبيق</h2>
      ${events.length ? html`<ul>${events.map(eventItem)}</ul>` : html`<p>لا شيء بعد.</p>`}
    `,
  });

/**
 * The middleware has to be registered before the handlers, as Hono runs them in that order.
 */
export const makeAnalyticsPageRoute = (store: Store) =>
  new Hono<{ Variables: SecureHeadersVariables }>()
    .use(localPageHeaders)
    .get('/', (c) => {
      c.header('cache-control', 'no-store');
      // `last` gives the oldest first, so the list is reversed to start with the newest.
      return c.html(
        analyticsPage({
          features: featureSwitchesOf(store).read(),
          events: usageEventsOf(store).last(SHOWN_EVENTS).reverse(),
          nonce: c.get('secureHeadersNonce') ?? '',
        }),
      );
    })
    .post('/', async (c) => {
      // With `all`, a key ticked alone comes as a text and several as an array; `flat` makes a
      // list of either. With no box ticked the field is absent, and the empty list switches
      // everything off.
      const { on = [] } = await c.req.parseBody({ all: true });
      const keysOn = keysInput.safeParse([on].flat());
      if (!keysOn.success) throw new HTTPException(400, { message: 'Bad Request' });
      featureSwitchesOf(store).save(keysOn.data);
      // After a 303 the browser loads the page with GET, so reloading it doesn't send the form
      // again. The path is absolute and must match where this route is mounted.
      return c.redirect('/analytics', 303);
    });
