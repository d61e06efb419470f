/*
 * Renders the page of feature switches and received usage events from data that the caller has
 * read. The form posts back to the address it was loaded from, and events appear in the order
 * given.
 */
import { html } from 'hono/html';
import { localPage } from '../http/localPage.ts';
import type { Feature } from './featureSwitches.ts';
import type { UsageEvent } from './usageEvents.ts';

const time = new Intl.DateTimeFormat('ar-SY', { dateStyle: 'medium', timeStyle: 'medium' });

/**
 * All boxes share the name "on", and browsers send only ticked ones: a key missing from the form
 * means off.
 */
const featureSwitch = ({ key, isOn }: Feature) => html`
  <label><input type="checkbox" name="on" value="${key}" ${isOn ? 'checked' : ''} /> <bdi dir="ltr">${key}</bdi></label>
`;

/**
 * The `html` template escapes what is put in, so names and properties sent by an application show
 * as text.
 */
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

export const analyticsPage = ({ features, events, nonce }: Content) =>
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
