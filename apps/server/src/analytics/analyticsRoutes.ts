import type { RemoteFlagKey } from '@quorvelane/domain/remoteFlags';
import { Hono } from 'hono';
import { z } from 'zod';
import { readJson } from '../http/readJson.ts';
import type { Services } from '../services.ts';
import { featureSwitchesOf } from './featureSwitches.ts';
import { usageEventsOf } from './usageEvents.ts';

const MAX_PROPERTIES_LENGTH = 16_384;

/** Names the project and grants nothing, so it is no secret; each build may use another one. */
const projectKey = z.string().regex(/^phc_[A-Za-z0-9]{43}$/);
const shortText = z.string().min(1).max(200);

const batchInput = z.object({
  api_key: projectKey,
  batch: z
    .array(
      z.object({
        uuid: z.uuid(),
        event: shortText,
        distinct_id: shortText,
        timestamp: z.iso.datetime(),
        properties: z
          .record(z.string(), z.unknown())
          .refine((properties) => JSON.stringify(properties).length <= MAX_PROPERTIES_LENGTH),
      }),
    )
    .max(100),
});

const flagsInput = z.object({ token: projectKey, distinct_id: shortText });

/** Stands in for the analytics service: takes usage events and says which features are on. */
export const makeAnalyticsRoutes = ({ store, publicly }: Pick<Services, 'store' | 'publicly'>) => {
  const events = usageEventsOf(store);
  const features = featureSwitchesOf(store);
  return new Hono()
    .post('/batch/', async (c) => {
      const { batch } = await readJson(c, batchInput);
      events.add(batch);
      return c.json({ status: 'Ok' });
    })
    .post('/flags/', async (c) => {
      await readJson(c, flagsInput);
      // Where clinics work, nobody would read what people ask in the support's chat.
      const isHere = (key: RemoteFlagKey) => !publicly || key !== 'enable_support_inbox';
      const flags = features.read().map(({ key, isOn }) => [key, { key, enabled: isOn && isHere(key) }]);
      return c.json({ errorsWhileComputingFlags: false, flags: Object.fromEntries(flags) });
    });
};
