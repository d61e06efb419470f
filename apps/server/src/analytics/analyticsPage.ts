import type { RemoteFlagKey } from '@quorvelane/domain/remoteFlags';
import { html } from 'hono/html';
import { localPage } from '../http/localPage.ts';
import type { UsageEvent } from './usageEvents.ts';

const time = new Intl.DateTimeFormat('ar-SY', { dateStyle: 'medium', timeStyle: 'medium' });

const featureItem = ({ key, isOn }: { key: RemoteFlagKey; isOn: boolean }) => html`
  <li>
    <header><bdi dir="ltr">${key}</bdi> <span>${isOn ? 'مفعّلة' : 'متوقفة'}</span></header>
    <form method="post">
      <input type="hidden" name="key" value="${key}" />
      <button name="isOn" value="${String(!isOn)}">${isOn ? 'إيقاف' : 'تفعيل'}</button>
    </form>
  </li>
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

type Content = { features: { key: RemoteFlagKey; isOn: boolean }[]; events: UsageEvent[]; nonce: string };

export const analyticsPage = ({ features, events, nonce }: Content) =>
  localPage({
    title: 'الميزات وبيانات الاستخدام',
    nonce,
    content: html`
      <p>يأخذ التطبيق بالتغيير عند عودتك إليه.</p>
      <ul>
        ${features.map(featureItem)}
      </ul>
      <h2>آخر ما أرسله التطبيق</h2>
      ${events.length ? html`<ul>${events.map(eventItem)}</ul>` : html`<p>لا شيء بعد.</p>`}
    `,
  });
