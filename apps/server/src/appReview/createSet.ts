/*
 * Writes down a new review set: the accounts of each slot, the ids of the clinics to come, the set
 * with its plan, and the job that will fill the clinics. These are separate writes, so the
 * caller's transaction is what keeps a failure from leaving accounts without a set. Set and job
 * share one id, by which the job finds its plan.
 */
import { randomInt, randomUUID } from 'node:crypto';
import type { createAppReviewSetSchema } from '@quorvelane/superadmin-db/appReview';
import type { z } from 'zod';
import { userMetadataOf } from '../auth/userMetadata.ts';
import { jobsOf } from '../jobs/jobs.ts';
import { introduce } from '../sampleClinics/introduce.ts';
import type { Services } from '../services.ts';
import { stableId } from '../store/stableId.ts';
import type { ReviewStory } from './draftReviewClinic.ts';
import { clinicsFor, membershipsOf, PERSONAS, SPEC_VERSION } from './reviewPlan.ts';
import { reviewSetsOf, type StoredSlot } from './reviewSets.ts';

/**
 * Leaves out i, l, o, 0 and 1, which are easily misread. Six of the 31 characters give about 887
 * million tags.
 */
const TAG_LETTERS = 'abcdefghjkmnpqrstuvwxyz23456789';
const makeTag = () => Array.from({ length: 6 }, () => TAG_LETTERS[randomInt(TAG_LETTERS.length)]).join('');

type SetOptions = Pick<z.output<typeof createAppReviewSetSchema>, 'label' | 'store' | 'markets'> & ReviewStory;

/**
 * Opens the accounts of a new set, a password hash for each slot, and leaves its clinics to a job; gives its id. The
 * passwords themselves are nowhere kept. Only inside a transaction.
 */
export const createSet = (
  services: Services,
  { markets, ...options }: SetOptions,
  passwordHashes: readonly string[],
  requestedBy: string,
): string => {
  const { accounts, store } = services;
  const id = randomUUID();
  // Two sets may have the same seed: their addresses go by this.
  const tag = makeTag();
  const clinics = clinicsFor(markets);
  // A persona who works in none of the chosen clinics gets no account.
  const working = PERSONAS.filter((persona) => membershipsOf(persona, clinics).length > 0);

  const slots = passwordHashes.map((passwordHash, index): StoredSlot => {
    // Slots count from 1. With the tag k7m2xp, the owner's address in the second slot begins with
    // owner.k7m2xp-2.
    const slot = index + 1;
    const personas = working.map((persona) => {
      const { key, first_name, last_name, shows } = persona;
      const email = `${key}.${tag}-${slot}@review.quorvelane.test`;
      const { id: userId } = accounts.addAccount({ email, passwordHash, confirmed: true });
      userMetadataOf(store).merge(userId, { terms_accepted_at: new Date().toISOString() });
      return {
        key,
        name: `${first_name} ${last_name}`,
        email,
        shows,
        userId,
        memberships: membershipsOf(persona, clinics),
      };
    });
    // The user ids are in the order of the personas passed beside them; filtering just one of the
    // lists would mismatch them.
    introduce(
      services,
      working,
      personas.map(({ userId }) => userId),
    );
    // The ids are derived from set, slot and clinic key, so they are known before the job has made
    // any clinic.
    const organizations = clinics.map((clinic) => ({
      ...clinic,
      id: stableId('app-review-clinic', id, String(slot), clinic.key),
    }));
    return { slot, organizations, personas };
  });
  reviewSetsOf(store).add({ ...options, id, tag, markets, specVersion: SPEC_VERSION, slots });
  jobsOf(store).add({ kind: 'app_review', requested_by: requestedBy, input: null }, id);
  return id;
};
