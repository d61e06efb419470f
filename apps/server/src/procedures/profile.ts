/*
 * Reads and saves the profile of whoever is signed in, and takes a new picture in two calls. The
 * user's id comes from the session and is not accepted as input. Gender is a spoken word towards
 * the device and a letter in the store, translated on both ways. For a picture, the first call
 * plans the upload, the device sends the bytes to the URL, and the second call takes the file by
 * its id.
 */
import { Constants } from '@quorvelane/domain/enums';
import { GENDER_LETTERS, SPOKEN_GENDERS, spokenGenderOf } from '@quorvelane/domain/spokenGender';
import { TEXT_LIMITS } from '@quorvelane/domain/textLimits';
import { z } from 'zod';
import { isShown } from '../objects/isShown.ts';
import { MAX_AVATAR_BYTES, planAvatarUpload, takeAvatar } from '../onboarding/avatarUploads.ts';
import { saveProfile } from '../onboarding/saveProfile.ts';
import { router, signedIn } from './base.ts';

/**
 * Trims before it measures, so a name of blanks is refused and blanks at the ends don't count
 * towards the limit.
 */
const personName = z.string().trim().min(1).max(TEXT_LIMITS.personName);

export const profileRouter = router({
  /** Who is signed in, and how to address them. */
  get: signedIn.query(({ ctx }) => {
    // Undefined if there is no row yet; the names and the title are then answered as null.
    const [profile] = ctx.services.rows.find('user_profiles', { user_id: ctx.session.userId });
    return {
      firstName: profile?.first_name ?? null,
      lastName: profile?.last_name ?? null,
      gender: spokenGenderOf(profile?.gender),
      title: profile?.title ?? null,
    };
  }),

  upsert: signedIn
    .input(
      z.object({
        firstName: personName,
        lastName: personName,
        gender: z.enum(SPOKEN_GENDERS).nullable(),
        title: z.enum(Constants.public.Enums.user_title).nullable(),
      }),
    )
    .mutation(({ ctx, input: { firstName, lastName, gender, title } }) =>
      saveProfile(ctx.services, ctx.session.userId, {
        first_name: firstName,
        last_name: lastName,
        gender: GENDER_LETTERS[gender ?? ''] ?? null,
        title,
      }),
    ),

  /** A presigned URL for a new profile picture, and the file's id for `completeAvatarUpload`. */
  initAvatarUpload: signedIn
    .input(
      z.object({
        sizeBytes: z.number().int().positive().max(MAX_AVATAR_BYTES),
        contentType: z.string().max(100).refine(isShown),
      }),
    )
    .mutation(({ ctx, input }) => planAvatarUpload(ctx.services, ctx.session.userId, input, ctx.origin)),

  completeAvatarUpload: signedIn
    .input(z.object({ fileId: z.uuid() }))
    .mutation(({ ctx, input }) => takeAvatar(ctx.services, ctx.session.userId, input.fileId)),
});
