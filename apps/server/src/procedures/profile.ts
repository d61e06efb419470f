import { spokenGenderOf } from '@quorvelane/domain/spokenGender';
import { router, signedIn } from './base.ts';

export const profileRouter = router({
  /** Who is signed in, and how to address them. */
  get: signedIn.query(({ ctx }) => {
    const [profile] = ctx.services.rows.find('user_profiles', { user_id: ctx.session.userId });
    return {
      firstName: profile?.first_name ?? null,
      lastName: profile?.last_name ?? null,
      gender: spokenGenderOf(profile?.gender),
      title: profile?.title ?? null,
    };
  }),
});
