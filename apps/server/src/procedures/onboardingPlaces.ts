import { MINUTE_MS } from '@quorvelane/domain/durations';
import { validateClinicPlace } from '@quorvelane/domain/places/validateClinicPlace';
import { TEXT_LIMITS } from '@quorvelane/domain/textLimits';
import { z } from 'zod';
import { makePace } from '../limits/makePace.ts';
import { placeOfPoint } from '../places/placeOfPoint.ts';
import { perStore } from '../store/perStore.ts';
import { ApiError } from './ApiError.ts';
import { router, signedIn } from './base.ts';

const TRIES = 60;
const ANOTHER_TRY_MS = (10 * MINUTE_MS) / TRIES;
const triesOf = perStore(() => makePace('looking for the place of a clinic', TRIES, ANOTHER_TRY_MS));

/** Rate-limited for each user and procedure: enough for whoever looks for a clinic's place by hand. */
const limited = signedIn.use(({ ctx, path, next }) => {
  const retryAfterSeconds = triesOf(ctx.services.store).take(`${path} ${ctx.session.userId}`);
  if (retryAfterSeconds) throw new ApiError('TOO_MANY_REQUESTS', { retryAfterSeconds });
  return next();
});

const point = z.object({ latitude: z.number().min(-90).max(90), longitude: z.number().min(-180).max(180) });

/** What a connection tells of the place that it comes from. */
export type PlaceHints = { country?: string; mapCountry?: string; city?: string };

/** Where a new clinic is. */
export const onboardingPlacesRouter = router({
  // This server is reached from its own machine, whose address tells no place.
  hints: signedIn.query((): PlaceHints => ({})),

  reverseGeocode: limited.input(point).query(async ({ input }) => {
    const place = await placeOfPoint(input);
    return { country: place?.country ?? undefined, city: place?.city ?? undefined };
  }),

  validatePlace: limited
    .input(
      z.object({
        country: z.string().max(2).nullable(),
        city: z.string().max(TEXT_LIMITS.city).nullable(),
        location: point.nullable(),
      }),
    )
    .query(async ({ ctx, input: { country, city, location } }) =>
      validateClinicPlace({
        domain: ctx.client.domain ?? 'net',
        country,
        city,
        // An unknown place is null, and contradicts nothing.
        place: location && (await placeOfPoint(location)),
      }),
    ),
});
