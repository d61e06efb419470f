import { Hono } from 'hono';
import { z } from 'zod';
import { readJson } from '../http/readJson.ts';
import type { Store } from '../store/store.ts';
import { consentRecordsOf } from './consentRecords.ts';

/** Nothing is measured without a yes: this server does not know in which country somebody is. */
const policy = {
  id: 'ask-first',
  model: 'opt-in',
  consent: { categories: ['measurement'] },
  ui: { mode: 'banner' },
};
const policyDecision = { policyId: policy.id, matchedBy: 'default' };

const subjectInput = z.object({
  type: z.literal('cookie_banner'),
  subjectId: z.string().regex(/^sub_[1-9A-HJ-NP-Za-km-z]{8,64}$/),
  domain: z.string().max(253),
  preferences: z.object({ measurement: z.boolean() }),
  givenAt: z
    .int()
    .positive()
    // A device whose clock runs ahead could never take its answer back.
    .transform((givenAt) => Math.min(givenAt, Date.now())),
});

/** Whether people must be asked before their use is measured, and what they answered. */
export const makeConsentRoutes = (store: Store) =>
  new Hono()
    .get('/init', (c) => {
      c.header('cache-control', 'no-store');
      return c.json({ policy, policyDecision });
    })
    .post('/subjects', async (c) => {
      const input = await readJson(c, subjectInput);
      consentRecordsOf(store).save(input);
      return c.json({ subjectId: input.subjectId, domain: input.domain, type: input.type, givenAt: input.givenAt });
    });
