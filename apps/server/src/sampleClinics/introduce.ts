/*
 * Writes each colleague's name, gender and title to the user at the same index, so both lists must
 * have the same order.
 */
import type { Services } from '../services.ts';
import type { Colleague } from './content/people.ts';

/** Gives a team its names, and marks the welcome for new users as seen. */
export const introduce = ({ rows }: Services, team: readonly Colleague[], users: readonly string[]) => {
  for (const [index, { first_name, last_name, gender, roles }] of team.entries()) {
    const [profile] = rows.find('user_profiles', { user_id: users[index] });
    const [preferences] = rows.find('user_preferences', { user_id: users[index] });
    // The role goes before gender: a woman who is a doctor gets 'dr', not 'miss'.
    const title = roles.includes('doctor') ? 'dr' : gender === 'f' ? 'miss' : 'mr';
    // The spread keeps the other columns.
    if (profile) rows.write('user_profiles', { ...profile, first_name, last_name, gender, title });
    if (preferences) rows.write('user_preferences', { ...preferences, onboarding_completed: 1 });
  }
};
