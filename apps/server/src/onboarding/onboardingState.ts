import { parseRoles } from '@quorvelane/domain/permissions';
import type { Services } from '../services.ts';
import { clinicOpeningsOf } from './clinicOpenings.ts';
import { memberOnboardingsOf } from './memberOnboardings.ts';

/** How far a user has come in the clinics that are open to them, the longest known first. */
export const onboardingState = ({ rows, store }: Services, userId: string) => {
  const [profile] = rows.find('user_profiles', { user_id: userId });
  const memberships = rows
    .find('user_organization_associations', { user_id: userId, disabled_at: null })
    .sort((one, other) => String(one.created_at).localeCompare(String(other.created_at)))
    .flatMap(({ organization_id, roles }) => {
      const clinic = organization_id ? rows.read('organizations', organization_id) : undefined;
      // In a clinic that is due for deletion nothing can be set up any more.
      if (!clinic || clinic.banned_at || clinic.deletion_scheduled_for) return [];
      const opening = clinicOpeningsOf(store).find(clinic.id);
      // An operator has opened it for the user, and didn't know in which country: the user is asked.
      const isWithoutPlace = !clinic.country && opening?.created_by === userId && opening.onboarded_by !== userId;
      return [
        {
          organizationId: clinic.id,
          name: clinic.name,
          completed: memberOnboardingsOf(store).hasFinished({ organization_id: clinic.id, user_id: userId }),
          /** Null for a clinic from before its opener was recorded. */
          createdByMe: opening ? opening.created_by === userId : null,
          roles: parseRoles(roles),
          ...(isWithoutPlace && { isWithoutPlace, description: clinic.description }),
        },
      ];
    });
  return { hasSavedName: Boolean(profile?.first_name?.trim() && profile.last_name?.trim()), memberships };
};
